import { reactive } from 'vue'
import { useListedRows, type ListedRows } from './listed-rows'

export interface AnsweredRows<Row> extends ListedRows<Row> {
  /** Loads rows with a new request. The response to an earlier one is then ignored. */
  ask(read: () => Promise<Row[]>): Promise<void>
}

/**
 * Returns the rows of a report whose request depends on its filters. "Try again" repeats the last request.
 */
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
