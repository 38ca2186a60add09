/** Default labels of the fields, in the order in which a tenant can define its own. */
export const LABELS = {
  division: 'Division',
  section: 'Section',
  category: 'Item Category',
  type: 'Item Type',
  classification: 'Item Classification',
  hsCode: 'HS Code',
  hsDescription: 'HS Code Description',
  code: 'Item Code',
  brand: 'Brand',
  colors: 'Colours',
  material: '',
  packaging: 'Packaging Unit',
  name: 'Item Name',
}

export type Labels = Record<keyof typeof LABELS, string>
