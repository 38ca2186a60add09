import { computed, type Ref } from 'vue'

interface Options<Row> {
  idOf(row: Row): string
  /** The rows that the box in the head stands for. */
  offered(): readonly Row[]
  /** That box clears all ticks as soon as there is one. */
  clears(): boolean
}

/** The ticks of a list; those of rows out of view stay. */
export function useTicks<Row>(ticked: Ref<Row[]>, { idOf, offered, clears }: Options<Row>) {
  const ids = computed(() => new Set(ticked.value.map(idOf)))
  const isTicked = (row: Row) => ids.value.has(idOf(row))

  const head = computed(() => {
    const rows = offered()
    const here = ids.value.size ? rows.filter(isTicked).length : 0
    const all = here > 0 && here === rows.length
    return { all, some: !all && (here > 0 || (clears() && ids.value.size > 0)), none: rows.length === 0 }
  })

  function tick(rows: readonly Row[], on: boolean) {
    const changed = new Set(rows.map(idOf))
    const others = ticked.value.filter((row) => !changed.has(idOf(row)))
    ticked.value = on ? [...others, ...rows] : others
  }

  function tickAll(box: HTMLInputElement) {
    if (!clears() || ids.value.size === 0) return tick(offered(), box.checked)
    box.checked = false
    ticked.value = []
  }

  return { isTicked, head, tick, tickAll }
}
