/** In the order in which a tenant can name them otherwise. */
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
