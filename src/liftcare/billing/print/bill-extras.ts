/*
 * Collects the details of a bill that its print data lacks, in two rounds: the bill and the
 * contract numbers come first, because the customer and the contract can only be looked up from
 * them. Each request falls back on its own, so one failure does not lose what the others found.
 */
import { answerOr } from '@/kit/requests/shared-record'
import { sameId, type Id } from '@/kit/values/ids'
import { getBuildingViewData } from '../../buildings/building-view'
import { readStoredContract } from '../../contracts/stored-contract'
import { readCustomer } from '../../customers/customer'
import { entityName } from '../../print/entity-name'
import { periodText } from '../bill'
import { readBills } from '../bill-lists'
import { readContractNumbers } from '../covering-bills'
import type { BillExtras, PrintedBill } from './bill-print'

/**
 * Missing or unreadable credit days become 0, for which no due date is printed.
 */
async function readContract(id: Id): Promise<BillExtras> {
  const { data, payment_schedule } = await readStoredContract(id)
  return { issuer: entityName(data), creditDays: Number(payment_schedule?.credit_days) || 0 }
}

/**
 * Loads what the print data does not include. What is unknown or fails is left out, so a bill always prints.
 */
export async function readExtras(id: Id): Promise<BillExtras> {
  const [bill, contracts] = await Promise.all([
    answerOr(undefined, async () =>
      (await readBills({ billing_no: [id] })).find((one) => sameId(one.id, id)),
    ),
    answerOr([], readContractNumbers),
  ])
  // Without the bill, neither its customer nor its contract is known, so nothing more can be
  // loaded.
  if (!bill) return {}
  const { billing_no, contract_no, customer_id } = bill
  // The bill is matched by contract number, but the stored contract is read by id.
  const contract = contracts.find((one) => one.contract_no === contract_no)
  const [customer, ofContract] = await Promise.all([
    answerOr(undefined, () => readCustomer(customer_id)),
    contract && answerOr({}, () => readContract(contract.id)),
  ])
  const { billingname, addressto } = customer ?? {}
  return { billing_no, contract_no, period: periodText(bill), billingname, addressto, ...ofContract }
}

/** Loads the address of the building, or null if that fails. */
export const readBuilding = (id: Id) =>
  answerOr<PrintedBill['building']>(null, async () => {
    // Renames the name and city to the fields that the print reads; the code name stands in when
    // the building name is null or undefined.
    const { buildingname, build_name_code, build_city, ...building } = await getBuildingViewData(id)
    return { ...building, buildingname: buildingname ?? build_name_code, city_name: build_city }
  })
