import { computed, reactive } from 'vue'
import { useRouter, type RouteLocationNamedRaw } from 'vue-router'
import { readUserScope, scopeInAddress, useUserScope, type Scope } from '@/frame/people/user-scope'
import { $api } from '@/frame/requests/http'
import { useLookups, type Lookup } from '@/frame/requests/lookups'
import type { PickEntries } from '@/kit/fields/pick-entries'
import type { ChoiceKey } from '@/kit/lists/choice-key'
import { useColumnChoice, type ColumnChoice } from '@/kit/lists/column-choice'
import { useFilteredList, type FilteredList, type ListFilter, type Question } from '@/kit/lists/filtered-list'
import { emptyIfMissing, type ListAnswer } from '@/kit/lists/listed-rows'
import { cellText, compareValues, SERIAL, type Column } from '@/kit/lists/record-rows'
import { anyRight, type RowButton } from '@/kit/lists/row-buttons'
import { ACTIONS } from '@/kit/lists/table-columns'
import { listOf } from '@/kit/requests/list-of'
import { isBlank } from '@/kit/values/ids'

/** Sent for each filter or search text that is empty. */
export const NOTHING = '~~nodata~~'

export interface ScopedFilter extends Omit<ListFilter, 'none'> {
  /** Sent if nothing is chosen, instead of the usual `NOTHING`. */
  none?: string
  /**
   * The options of the filter: a lookup (`as` is its name in the response), fixed strings or objects, the
   * values in the loaded rows, or a function of these rows.
   */
  offers?:
    | (Lookup & { as: string })
    | readonly string[]
    | readonly object[]
    | 'rows'
    | ((rows: readonly object[]) => readonly object[])
}

/** A button that opens a page or runs `press`. If it names a page, it is shown only if that route exists. */
export interface PageButton<Row> extends Omit<RowButton<Row>, 'to'> {
  /** The name of the route. */
  page?: string
  /** Returns the params and the query for the route. */
  pageParams?(row: Row): Omit<RouteLocationNamedRaw, 'name'>
}

/** A request for a page of a list, with the scope of the user. `readAgain` reloads the list. */
export type ScopedQuestion = Question & { scope: Scope; readAgain?(): void }

/** The definition of a lift care list: where it loads from, its columns, filters and buttons. */
export interface ScopedList<Stored extends object, Row extends object = Stored> {
  /** The name of the list in the log, and of its workbook. */
  name: string
  /** Loads the rows. Most lists use `askByAddress`. */
  ask(question: ScopedQuestion): Promise<ListAnswer<Stored>>
  columns: readonly Column<Row>[]
  /** The fields whose columns are left out if no row has a value for them. */
  optional?: readonly string[]
  filters?: readonly ScopedFilter[]
  buttons?: readonly PageButton<Row>[]
  /** The request parameter for the search text. */
  text?: string
  /** Whether typing filters the loaded rows. The server still searches when the user presses Enter. */
  narrowsByTyping?: boolean
  /** The key under which the browser stores the chosen columns. */
  keeps?: ChoiceKey
  /** The name of the actions column in the stored choice. */
  keepsActionsAs?: string
  /** The columns of the workbook, if they differ from those of the list. */
  sheet?: readonly Column<Row>[]
  /** The name of the single sheet in the workbook. */
  sheetName?: string
  /** Loads the scope of the user before each page. By default, their branches and routes are loaded once. */
  scope?(): Promise<Scope>
  /** False if the response contains all records. */
  paged?: boolean
  pageSizes?: readonly number[]
  /** Whether the row numbers continue from page to page. */
  numbersGoOn?: boolean
  toRow?(stored: Stored): Row
}

interface Page<Stored> {
  data: Stored[] | null
  total_count?: number
}

/** Loads one page of a list or, if `whole`, all records in large pages. */
export async function askInPages<Stored>(
  { page, size, whole }: Pick<Question, 'page' | 'size' | 'whole'>,
  read: (page: number, size: number) => Promise<Page<Stored>>,
): Promise<ListAnswer<Stored>> {
  async function rowsOf(page: number, size: number) {
    const data = await read(page, size)
    return { data: listOf<Stored>({ data }), count: data.total_count }
  }
  if (!whole) return { data: await rowsOf(page, size) }
  const LARGE = 1000
  const all: Stored[] = []
  for (let next = 1; ; next++) {
    const { data, count } = await rowsOf(next, LARGE)
    all.push(...data)
    const isLast = count === undefined ? data.length !== LARGE : !data.length || all.length >= count
    if (isLast) return { data: { data: all, count } }
  }
}

/** Returns a function that loads a list with all its parameters in the address, as most lists do. */
export const askByAddress =
  (address: string, members: Record<string, unknown> = {}) =>
  <Stored>({ scope, words, ...range }: ScopedQuestion) =>
    askInPages<Stored>(range, async (page, pageSize) => {
      const asked = { count_flag: 'true', page, pageSize, is_off_set: 'true' }
      return (
        await $api.get(address, { params: { ...members, ...scopeInAddress(scope), ...asked, ...words } })
      ).data
    })

/** Loads all records of a list that match the given filters. The server may answer 404 if there are none. */
export async function readListed<Stored extends object>(
  { ask, filters = [], text = 'search_Text_value' }: Pick<ScopedList<Stored>, 'ask' | 'filters' | 'text'>,
  words: Record<string, unknown>,
): Promise<readonly Stored[]> {
  const nothing = Object.fromEntries(filters.map(({ key, none = NOTHING }) => [key, none]))
  const scope = await readUserScope()
  const answer = await emptyIfMissing(
    ask({
      page: 1,
      size: 50,
      whole: true,
      filtered: true,
      scope,
      words: { [text]: NOTHING, ...nothing, ...words },
    }),
  )
  return answer.data.data ?? []
}

/** Returns the options of a filter: the active records of a table, identified by their ids by default. */
export const lookup = (as: string, table: string, text: string, value = 'id') => ({
  as,
  table,
  columns: [value, text],
  named: text,
})

/**
 * Returns a filter on the records of a table. Its first argument is the column, label and request parameter.
 */
export const lookupFilter = (
  [column, label, key]: readonly [string, string, string],
  ...offered: Parameters<typeof lookup>
): ScopedFilter => ({ column, label, key, offers: lookup(...offered) })

const isLookup = (offers: ScopedFilter['offers']): offers is Lookup & { as: string } =>
  offers instanceof Object && 'as' in offers

function listFilter({ offers, ...filter }: ScopedFilter): ListFilter {
  const [itemValue, itemTitle] = isLookup(offers) ? offers.columns : []
  return { none: NOTHING, selectsAll: true, itemValue, itemTitle, ...filter }
}

/** A list as `ScopedTable` shows it. */
export interface ShownList<Row extends object> {
  readonly name: string
  readonly list: FilteredList<Row>
  /** The columns that the user has chosen. The actions column is left out if there are no buttons. */
  readonly columns: readonly Column<Row>[]
  readonly choice?: ColumnChoice<Row>
  readonly buttons?: readonly RowButton<Row>[]
  /** The columns of the workbook. */
  readonly sheet: readonly Column<Row>[]
  readonly sheetName?: string
  readonly pageSizes: readonly number[]
  /** Returns the options of a filter. */
  offers(key: string): PickEntries['items']
  /** Loads the current page and, the first time, the options of the filters. */
  read(): Promise<void>
  /** Called when the list is shown. Loads the list the first time. */
  open(): void
}

/** Creates a list from its definition. It loads its rows when it is first shown, and keeps them. */
export function useScopedList<Stored extends object, Row extends object = Stored>(
  definition: ScopedList<Stored, Row>,
): ShownList<Row> {
  const {
    name,
    columns,
    filters = [],
    text = 'search_Text_value',
    pageSizes = [10, 20, 30, 40, 50],
  } = definition
  const scope = definition.scope ?? useUserScope()
  const numbered = <One extends object>(row: One, index: number) => ({
    ...row,
    [SERIAL]: index + 1 + (definition.numbersGoOn ? (list.query.page - 1) * list.query.size : 0),
  })
  const list: FilteredList<Row> = useFilteredList<Stored, Row>({
    name,
    async ask(question) {
      const asked = { ...question, scope: await scope(), readAgain: () => void list.readAgain() }
      return emptyIfMissing(definition.ask(asked))
    },
    filters: filters.map(listFilter),
    text: { key: text, none: NOTHING },
    textOf: definition.narrowsByTyping
      ? (row) => columns.map((column) => cellText(column, row)).join('\n')
      : undefined,
    paged: definition.paged,
    size: pageSizes[0],
    toRow: (stored, index) => numbered(definition.toRow?.(stored) ?? (stored as object as Row), index),
    numbered,
  })

  const lookups = useLookups(
    Object.fromEntries(
      filters.flatMap(({ offers }) => {
        if (!isLookup(offers)) return []
        const { as, ...one } = offers
        return [[as, one]]
      }),
    ),
  )
  function offers(key: string): PickEntries['items'] {
    const { offers, column = key } = filters.find((filter) => filter.key === key) ?? {}
    if (isLookup(offers)) return lookups.lists[offers.as]!
    if (typeof offers === 'function') return offers(list.unnarrowed)
    if (offers !== 'rows') return offers ?? []
    return [...new Set(list.unnarrowed.map((row) => Reflect.get(row, column)))].sort(compareValues)
  }

  const router = useRouter()
  const buttons = (definition.buttons ?? []).map(({ page, pageParams, ...button }): RowButton<Row> => {
    if (!page) return button
    const isThere = router.hasRoute(page)
    return {
      ...button,
      right: isThere && button.right !== false,
      to: isThere && !button.press ? (row) => ({ name: page, ...pageParams?.(row) }) : undefined,
    }
  })

  const choice = definition.keeps && useColumnChoice(definition.keeps, columns, definition.keepsActionsAs)
  const shown = computed(() => choice?.shown ?? definition.columns)
  const { optional = [] } = definition
  const hasValues = ({ value }: Column<Row>) =>
    !optional.includes(value) ||
    !list.unnarrowed.length ||
    list.unnarrowed.some((row) => !isBlank(Reflect.get(row, value)))
  const hasButtons = computed(() => anyRight(buttons) && shown.value.some(({ value }) => value === ACTIONS))

  let isOpen = false
  function read() {
    if (!isOpen) lookups.read()
    isOpen = true
    return list.read()
  }

  return reactive({
    name,
    list,
    offers,
    pageSizes,
    choice,
    columns: computed(() =>
      shown.value.filter((one) => (hasButtons.value || one.value !== ACTIONS) && hasValues(one)),
    ),
    buttons: computed(() => (hasButtons.value ? buttons : undefined)),
    sheetName: definition.sheetName,
    sheet: computed(
      () => definition.sheet ?? definition.columns.filter((one) => one.value !== ACTIONS && hasValues(one)),
    ),
    read,
    open() {
      choice?.recall()
      if (!isOpen) read()
    },
  }) as ShownList<Row>
}

type Opened = { list: Pick<FilteredList<object>, 'count' | 'unavailable' | 'read'> }

/**
 * Reloads all lists that have been loaded, or were not available, after an action that may have moved a
 * record to another tab.
 */
export const readOpened = (lists: readonly Opened[]) =>
  Promise.all(
    lists.filter(({ list }) => list.count !== undefined || list.unavailable).map(({ list }) => list.read()),
  )

/** Returns the tabs of a page in the given order, each with its number of records. */
export const listTabs = <Name extends string>(
  texts: Record<Name, string>,
  lists: Record<Name, { readonly list: { readonly count?: number } }>,
) =>
  computed(() =>
    (Object.keys(texts) as Name[]).map((value) => ({
      value,
      text: texts[value],
      count: lists[value].list.count,
    })),
  )
