import { computed, reactive, ref, watch, type Ref } from 'vue'
import type { ListedRows } from '@/kit/lists/listed-rows'
import type { NeededRead } from '@/kit/requests/needed-read'
import { sameId, type Id } from '@/kit/values/ids'
import { codedLevels, codeOf, itemCode, type CodedRow, type CodeSetting, type Level } from '../levels'
import type { ItemFields } from './item'
import type { Labels } from './labels'

interface Coded {
  level: Level
  /** The key of the level's label. */
  label: keyof Labels
  /** The field that holds the record chosen on this level. */
  key: keyof ItemFields
  list: ListedRows<CodedRow>
}

/**
 * The code of an item. The saved code stays until the user changes a level. After that it follows the levels.
 */
export function useItemCode(
  form: Ref<ItemFields>,
  levels: readonly Coded[],
  settings: ListedRows<CodeSetting>,
) {
  const isChosen = ref(false)

  function encode() {
    const codes = levels.map(
      ({ level, key, list }) => [level, codeOf(list.rows, form.value[key] as number)] as const,
    )
    form.value.only_code = itemCode(new Map(codes), settings.rows[0])
  }
  // A list may arrive after the user has chosen.
  watch(
    () => [settings, ...levels.map(({ list }) => list)].map(({ rows }) => rows),
    () => isChosen.value && encode(),
  )

  /** What must be loaded to build a code: the order of its parts, and the lists of the chosen records. */
  const parts = () => [
    settings,
    ...levels.flatMap(({ key, list }) => (isChosen.value && form.value[key] ? list : [])),
  ]
  const missing = computed(() => parts().filter(({ count }) => count === undefined))
  /** Levels that add no code, because the record chosen there is no longer offered. */
  const lost = computed(() => {
    const coded = codedLevels(settings.rows[0])
    const isLost = ({ level, key, list }: Coded) =>
      coded.includes(level) &&
      form.value[key] &&
      list.count !== undefined &&
      !list.rows.some(({ id }) => sameId(id, form.value[key] as Id))
    return isChosen.value ? levels.filter(isLost).map(({ label }) => label) : []
  })
  const stateOf = (lists: readonly { failed: boolean }[]) =>
    lists.some(({ failed }) => failed) ? 'failed' : 'running'

  return {
    lost,
    reading: reactive({
      state: computed(() => (missing.value.length ? stateOf(missing.value) : 'done')),
      again: async () => void (await Promise.all(missing.value.map((list) => list.readAgain()))),
    }) as NeededRead,
    build() {
      isChosen.value = true
      encode()
    },
  }
}
