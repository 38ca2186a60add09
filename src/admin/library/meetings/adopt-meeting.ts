import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { foundOrNone } from '@/kit/requests/rejections'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { today } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import type { Library } from '../library'
import type { MeetingTemplate } from '../template'

/** Returns a function that adopts a meeting as a rule of the tenant. Retries do not create a second rule. */
export function meetingAdoption({ client }: Library, template: MeetingTemplate) {
  const { name, law, applicable, country, description, frequency, provision, notice_days, corrum } = template
  const entity = session.text('ENTITY_ID')
  const find = async () =>
    listOf<{ id: Id; name: string }>(
      await client.get('tapi/minutes_startutory_dataset', {
        params: { id: 'noId', date: today(), entity_id: entity },
      }),
    ).filter((rule) => rule.name === name)
  const create = createOnce({
    find,
    known: () => [],
    create: async (minute_tenant: object) => {
      await client.post('tapi/minutes_tenant', { minute_tenant })
    },
  })

  return async (marked: () => void) => {
    if (!create.tried() && (await foundOrNone(find())).length)
      throw new FinalError('Your organisation already has a rule with this name.')
    // Only shows the platform owner that the template is in use, so the adoption does not wait for it.
    client
      .put(`api/${path`minutes/${template.id}`}`, { minute: { adoptflag: true } })
      .then(marked)
      .catch((error: unknown) => logFailure('Mark of a meeting template', error))
    await create({
      name,
      law,
      applicable,
      country,
      description,
      frequency,
      provision,
      notice_days,
      corrum,
      entity,
      created_by: session.text('USER_ID'),
    })
  }
}
