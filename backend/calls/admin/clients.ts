import type { Call, Calls } from '../../engine/call'
import { present } from '../../engine/present'
import { Refusal } from '../../engine/refusal'
import type { Row } from '../../engine/table'
import { folded, isRecord, same, toId } from '../../engine/values'
import { beginTenant, openCompanies } from '../../mechanisms/new-tenant'
import { addRow, changeRow } from '../../mechanisms/write'
import { findTable } from '../../tables'

const clients = findTable('clients')
const companies = findTable('entities')

/** Calls for the platform's clients. A client is saved together with its companies. */
export const clientCalls: Calls = {
  'POST clients': (call) => {
    const { fields, sent } = readClient(call)
    const { id } = addRow(call, clients, fields)
    const client = call.records.update('clients', id, { place: `client_${id}` })
    beginTenant(call.records, client, storeCompanies(call, client, sent))
    return shown(call, client)
  },
  'PUT clients/:id': (call) => {
    const { fields, sent } = readClient(call)
    const client = changeRow(call, clients, call.path.id, fields)
    openCompanies(call.records, client, storeCompanies(call, client, sent))
    return shown(call, client)
  },
  'GET clients_domain_exist/:sub_domain/domain': ({ records, path, query }) => ({
    data: records
      .where('clients', { active: query.one('active') ?? true })
      .filter(({ sub_domain }) => folded(sub_domain) === folded(path.sub_domain))
      .map(({ id, sub_domain }) => ({ id, sub_domain })),
  }),
}

const shown = ({ records }: Call, { id }: Row) => ({
  data: present(records, clients, records.need('clients', id)),
})

/**
 * Splits a request into the client's fields and its companies. `place` says where its rows are stored, and is
 * never taken from a request.
 */
function readClient({ body }: Call) {
  const client = isRecord(body.client) ? body.client : body
  const { entities = [], place: _, ...fields } = client
  if (!Array.isArray(entities) || !entities.every(isRecord))
    throw new Refusal(422, 'The list of companies is not valid.')
  return { fields, sent: entities }
}

/** Saves the companies sent, and returns the ids of new ones. All others stay as they are. */
function storeCompanies(call: Call, client: Row, sent: Record<string, unknown>[]): number[] {
  return sent.flatMap(({ id, ...company }) => {
    const fields = { ...company, client_id: client.id }
    if (!toId(id)) return addRow(call, companies, { ...fields, active: true }).id
    if (!same(call.records.need('entities', id).client_id, client.id))
      throw new Refusal(403, 'This company belongs to another client.')
    changeRow(call, companies, id, fields)
    return []
  })
}
