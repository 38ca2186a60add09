import { path } from '@/kit/requests/path'
import { filledForm } from '@/kit/forms/filled-form'
import { restoreBlanks } from '@/kit/forms/restore-blanks'
import type { Id } from '@/kit/values/ids'
import { $api } from '@/frame/requests/http'
import { entityOf } from '@/frame/session/entity-of'
import { session } from '@/frame/session/session'
import type { RejectedRecord } from '../approvals/refusal'
import { PLACE, STREET } from '../address/address'
import type { Building } from '../buildings/building'
import type { Contact } from '../buildings/contact'
import { spacedAadhaar } from './identity'

/** The empty form of a customer. */
const BLANK = {
  customername: '',
  billingname: '',
  customergroup: null as Id | null,
  branch: null as Id | null,
  clienttype: null as Id | null,
  clientsubtype: null as Id | null,
  grade: null as Id | null,
  addressto: '',
  ...STREET,
  area: null as Id | null,
  ...PLACE,
  gstno: '',
  panno: '',
  tanno: '',
  aadhaarno: '',
  gst_card: null as string | null,
  pan_card: null as string | null,
  tan_card: null as string | null,
  aadhar_card: null as string | null,
  urd_flag: false,
  urd_details: null as string | null,
}

export type CustomerFields = typeof BLANK

/** The fields that name a document, each with the file chosen for it. */
export type CustomerFiles = Partial<
  Record<'gst_card' | 'pan_card' | 'tan_card' | 'aadhar_card' | 'urd_details', File | null>
>

export type Customer = CustomerFields &
  RejectedRecord & {
    id: Id
    cust_code: string
    addressline1?: string | null
    addressline2?: string | null
    checkbox?: unknown
    choosefile?: unknown
  }

/** A saved customer with its buildings and contacts. */
export type WholeCustomer = Customer & { building: Building[]; custcontact: Contact[] }

/**
 * Returns the form of a customer. Imported numbers may lack the spaces or capitals that the form requires.
 */
export function formOf(stored: Partial<Customer> = {}): CustomerFields {
  const form = filledForm(BLANK, stored)
  return { ...form, gstno: form.gstno.toUpperCase(), aadhaarno: spacedAadhaar(form.aadhaarno, '') }
}

/** Returns a customer as it is saved. Fields that the form does not show keep their saved values. */
export function bodyOf(form: CustomerFields, stored?: Customer) {
  const { gstno, panno, tanno, aadhaarno } = form
  const fields = {
    ...form,
    gstno: gstno || null,
    panno: panno || null,
    tanno: tanno || null,
    aadhaarno: aadhaarno || null,
    billingname: form.billingname || form.customername,
  }
  if (stored) {
    // Numbers that the user has not changed are saved as they were.
    const shown = formOf(stored)
    if (gstno === shown.gstno) fields.gstno = stored.gstno
    if (aadhaarno === shown.aadhaarno) fields.aadhaarno = stored.aadhaarno
  }
  const unshown = { addressline1: null, addressline2: null, checkbox: null, choosefile: null }
  const { addressline1, addressline2, checkbox, choosefile }: Partial<Customer> = stored ?? unshown
  return {
    id: stored?.id ?? null,
    ...(stored ? restoreBlanks(fields, formOf(stored), stored) : fields),
    addressline1,
    addressline2,
    checkbox,
    choosefile,
    entity_id: entityOf(stored ?? {}, session.number('ENTITY_ID')),
  }
}

export async function readCustomer(id: Id): Promise<WholeCustomer> {
  const { data } = await $api.get<{ data?: WholeCustomer }>(path`customer_dtl/${id}`)
  if (!data.data?.id) throw new Error('The response contains no customer')
  return data.data
}
