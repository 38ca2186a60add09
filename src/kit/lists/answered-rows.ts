import { reactive } from 'vue'
import { useListedRows, type ListedRows } from './listed-rows'

export interface AnsweredRows<Row> extends ListedRows<Row> {
  /** Asks a new question; the answer to an earlier one does not count any more. */
  ask(read: () => Promise<Row[]>): Promise<void>
}

/** The rows behind a figure or chart that follows from filters. "Try again" repeats the last question. */
export function useAnsweredRows<Row>(name: string): AnsweredRows<Row> {
  const { show, ...listed } = useListedRows<Row>(name)
  let question: () => Promise<Row[]> = () => Promise.resolve([])

  const readAgain = () => show(question().then((data) => ({ data: { data } })))
  function ask(read: typeof question) {
    question = read
    return readAgain()
  }
  return reactive({ ...listed, readAgain, ask }) as AnsweredRows<Row>
}
