import { $tenant } from '@/frame/requests/http'
import { createOnce } from '@/kit/requests/create-once'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import { newVersion, readWeightages, type WeightageLine } from './weightage'

type Place = Parameters<typeof newVersion>[1]
type Created = ReturnType<typeof newVersion>['created']

/**
 * Returns a function that saves lines as new records. Each previous record ends only after the new one is
 * saved. Calling the function again continues with the lines that have failed.
 */
export function weightageRun(lines: readonly WeightageLine[], place: Place, from: string) {
  let due = lines.map((line) => {
    const { created, closed } = newVersion(line, place, from)
    const create = createOnce({
      find: findWeightages,
      known: () => (line.id === null ? [] : [{ id: line.id }]),
      create: async (set_weightage: Created) =>
        void (await $tenant.post('set_weightages', { set_weightage })),
    })
    return {
      line,
      async store() {
        await create(created)
        if (line.id !== null) await $tenant.put(path`set_weightages/${line.id}`, { set_weightage: closed })
      },
    }
  })

  /** Returns the lines that are still not saved, with the errors. */
  return async function run() {
    const { failed } = await sendAll(due, ({ store }) => store())
    due = failed.map(({ item }) => item)
    return failed.map(({ item, error }) => ({ item: item.line, error }))
  }
}

async function findWeightages(sent: Created) {
  const { employee_id, kpi_id } = sent
  return (await readWeightages({ employee_id, kpi_id })).filter(
    ({ effective_from, weightage }) =>
      effective_from === sent.effective_from && Number(weightage) === sent.weightage,
  )
}
