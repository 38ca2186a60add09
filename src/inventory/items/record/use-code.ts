import { computed, reactive, ref, watch, type Ref } from 'vue'
import type { ListedRows } from '@/kit/lists/listed-rows'
import type { NeededRead } from '@/kit/requests/needed-read'
import { codeOf, itemCode, type CodedRow, type CodeSetting, type Level } from '../levels'
import type { ItemFields } from './item'

interface Coded {
  level: Level
  /** Where an item keeps the record chosen on this level. */
  key: keyof ItemFields
  list: ListedRows<CodedRow>
}

/** The code of an item: it follows its levels once somebody has chosen; until then it stays as it is stored. */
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
  // A list can arrive after the choice.
  watch(
    () => [settings, ...levels.map(({ list }) => list)].map(({ rows }) => rows),
    () => isChosen.value && encode(),
  )

  /** The order of its parts, and the lists of what is chosen: without them no code can be built. */
  const parts = () => [
    settings,
    ...levels.flatMap(({ key, list }) => (isChosen.value && form.value[key] ? list : [])),
  ]
  const missing = computed(() => parts().filter(({ count }) => count === undefined))
  const stateOf = (lists: readonly { failed: boolean }[]) =>
    lists.some(({ failed }) => failed) ? 'failed' : 'running'

  return {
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
