import { computed, shallowRef, watch } from 'vue'
import { compareValues } from '../lists/record-rows'
import { isBlank } from '../values/ids'
import type { GridColumn } from './grid-columns'

/**
 * Sorts the records of a grid when the user clicks a heading: ascending, descending, then as given. They are
 * sorted by their values at that moment, so that none moves while the user types.
 */
export function useGridOrder<Row, Part>(given: () => readonly Row[]) {
  const order = shallowRef<{ column: string; descending: boolean; values: Map<Row, unknown> }>()
  watch(given, () => (order.value = undefined))

  const rows = computed(() => {
    if (!order.value) return given()
    const { descending, values } = order.value
    return given().toSorted((one, other) => {
      const [a, b] = [values.get(one), values.get(other)]
      if (isBlank(a) || isBlank(b)) return Number(isBlank(a)) - Number(isBlank(b))
      return descending ? compareValues(b, a) : compareValues(a, b)
    })
  })
  const directionOf = ({ value }: GridColumn<Row, Part>) => {
    if (order.value?.column !== value) return undefined
    return order.value.descending ? 'descending' : 'ascending'
  }

  return {
    rows,
    directionOf,
    sortBy(column: GridColumn<Row, Part>) {
      const direction = directionOf(column)
      order.value =
        direction === 'descending'
          ? undefined
          : {
              column: column.value,
              descending: direction === 'ascending',
              values: new Map(given().map((row) => [row, column.sorts!(row)])),
            }
    },
  }
}
