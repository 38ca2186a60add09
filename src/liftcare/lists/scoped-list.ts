import { computed, reactive } from 'vue'
import { useRouter, type RouteLocationNamedRaw } from 'vue-router'
import { $api } from '@/frame/requests/http'
import { useLookups, type Lookup } from '@/frame/requests/lookups'
import type { PickEntries } from '@/kit/fields/pick-entries'
import type { ChoiceKey } from '@/kit/lists/choice-key'
import { useColumnChoice, type ColumnChoice } from '@/kit/lists/column-choice'
import { useFilteredList, type FilteredList, type ListFilter, type Question } from '@/kit/lists/filtered-list'
import type { ListAnswer } from '@/kit/lists/listed-rows'
import { cellText, compareValues, SERIAL, type Column } from '@/kit/lists/record-rows'
import { anyRight, type RowButton } from '@/kit/lists/row-buttons'
import { ACTIONS } from '@/kit/lists/table-columns'
import { readUserScope, useUserScope, type Scope } from './user-scope'

/** Stands for every filter and text that asks for nothing. */
export const NOTHING = '~~nodata~~'

export interface ScopedFilter extends Omit<ListFilter, 'none'> {
  /** Stands for an empty choice, where that is not the usual word. */
  none?: string
  /**
   * What its menu offers: a list of the back end with the name by which it is answered, fixed texts or entries, what the
   * rows hold, or what is made out of them.
   */
  offers?:
    | (Lookup & { as: string })
    | readonly string[]
    | readonly object[]
    | 'rows'
    | ((rows: readonly object[]) => readonly object[])
}

/** A button that leads to a page, at once or after what it does; it appears as soon as that page has a route. */
export interface PageButton<Row> extends Omit<RowButton<Row>, 'to'> {
  /** The name of the route. */
  page?: string
  /** What that page is told of the row. */
  tells?(row: Row): Omit<RouteLocationNamedRaw, 'name'>
}

/** What a list is asked for, by whom, and how it is read again if its rows turn out to be others than they seemed. */
export type ScopedQuestion = Question & { scope: Scope; readAgain?(): void }

/** A list of lift maintenance, told in one record. */
export interface ScopedList<Stored extends object, Row extends object = Stored> {
  /** Names the list in the log, and its workbook. */
  name: string
  /** Sends the question; `askByAddress` does it as most lists do. */
  ask(question: ScopedQuestion): Promise<ListAnswer<Stored>>
  columns: readonly Column<Row>[]
  filters?: readonly ScopedFilter[]
  buttons?: readonly PageButton<Row>[]
  /** The member of the request that holds the text searched for. */
  text?: string
  /** Typing alone leaves out rows in view; the back end is asked on Enter all the same. */
  narrowsByTyping?: boolean
  /** Under this name the browser keeps which columns the user has chosen. */
  keeps?: ChoiceKey
  /** How that choice calls the column of the buttons. */
  keepsActionsAs?: string
  /** The columns of the workbook, when they are not those of the list. */
  sheet?: readonly Column<Row>[]
  /** How its only sheet is called. */
  sheetName?: string
  /** Reads what the list is told of its reader before each page; the branches and routes, once, when not given. */
  scope?(): Promise<Scope>
  /** False when an answer holds all records. */
  paged?: boolean
  pageSizes?: readonly number[]
  /** The numbers of the rows go on from page to page. */
  numbersGoOn?: boolean
  toRow?(stored: Stored): Row
}

interface Page<Stored> {
  data: Stored[]
  total_count?: number
}

/** These lists come in pages only, so whoever wants all records asks for large ones until the last has come. */
export async function askInPages<Stored>(
  { page, size, whole }: Pick<Question, 'page' | 'size' | 'whole'>,
  read: (page: number, size: number) => Promise<Page<Stored>>,
): Promise<ListAnswer<Stored>> {
  if (!whole) {
    const { data, total_count: count } = await read(page, size)
    return { data: { data, count } }
  }
  const LARGE = 1000
  const all: Stored[] = []
  for (let next = 1; ; next++) {
    const { data, total_count: count } = await read(next, LARGE)
    all.push(...data)
    const isLast = count === undefined ? data.length !== LARGE : !data.length || all.length >= count
    if (isLast) return { data: { data: all, count } }
  }
}

/** Asks for a list with everything in the address, as most lists of lift maintenance have it. */
export const askByAddress =
  (address: string, members: Record<string, unknown> = {}) =>
  <Stored>({ scope, words, ...range }: ScopedQuestion) =>
    askInPages<Stored>(range, async (page, pageSize) => {
      const asked = { count_flag: 'true', page, pageSize, is_off_set: 'true' }
      return (await $api.get(address, { params: { ...members, ...scope, ...asked, ...words } })).data
    })

/** All records of such a list that fit some of its words, as they stand now. */
export async function readListed<Stored extends object>(
  { ask, filters = [], text = 'search_Text_value' }: Pick<ScopedList<Stored>, 'ask' | 'filters' | 'text'>,
  words: Record<string, unknown>,
): Promise<readonly Stored[]> {
  const nothing = Object.fromEntries(filters.map(({ key, none = NOTHING }) => [key, none]))
  const answer = await ask({
    page: 1,
    size: 50,
    whole: true,
    filtered: true,
    scope: await readUserScope(),
    words: { [text]: NOTHING, ...nothing, ...words },
  })
  return answer.data.data ?? []
}

/** The pick list of a filter: active records of a table, by their ids unless told otherwise. */
export const lookup = (as: string, table: string, text: string, value = 'id') => ({
  as,
  table,
  columns: [value, text],
  named: text,
})

/** A filter that offers such records; it is told the column, its label and the key under which it is sent. */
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

/** What is shown of such a list, and how it is read. */
export interface ShownList<Row extends object> {
  readonly name: string
  readonly list: FilteredList<Row>
  /** The columns that the user has chosen; that of the buttons only where there are some. */
  readonly columns: readonly Column<Row>[]
  readonly choice?: ColumnChoice<Row>
  readonly buttons?: readonly RowButton<Row>[]
  /** The columns of its workbook. */
  readonly sheet: readonly Column<Row>[]
  readonly sheetName?: string
  readonly pageSizes: readonly number[]
  /** What a filter offers. */
  offers(key: string): PickEntries['items']
  /** Reads the open page, and at first what the filters offer. */
  read(): Promise<void>
  /** The list comes into view; it is read if it has not been. */
  open(): void
}

/** Makes a list out of its record. It reads nothing before it is opened, and is kept from then on. */
export function useScopedList<Stored extends object, Row extends object = Stored>(
  told: ScopedList<Stored, Row>,
): ShownList<Row> {
  const { name, columns, filters = [], text = 'search_Text_value', pageSizes = [10, 20, 30, 40, 50] } = told
  const scope = told.scope ?? useUserScope()
  const numbered = <One extends object>(row: One, index: number) => ({
    ...row,
    [SERIAL]: index + 1 + (told.numbersGoOn ? (list.query.page - 1) * list.query.size : 0),
  })
  const list: FilteredList<Row> = useFilteredList<Stored, Row>({
    name,
    ask: async (question) =>
      told.ask({ ...question, scope: await scope(), readAgain: () => void list.readAgain() }),
    filters: filters.map(listFilter),
    text: { key: text, none: NOTHING },
    textOf: told.narrowsByTyping
      ? (row) => columns.map((column) => cellText(column, row)).join('\n')
      : undefined,
    paged: told.paged,
    size: pageSizes[0],
    toRow: (stored, index) => numbered(told.toRow?.(stored) ?? (stored as object as Row), index),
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
  const buttons = (told.buttons ?? []).map(({ page, tells, ...button }): RowButton<Row> => {
    if (!page) return button
    const isThere = router.hasRoute(page)
    return {
      ...button,
      right: isThere && button.right !== false,
      to: isThere && !button.press ? (row) => ({ name: page, ...tells?.(row) }) : undefined,
    }
  })

  const choice = told.keeps && useColumnChoice(told.keeps, columns, told.keepsActionsAs)
  const shown = computed(() => choice?.shown ?? columns)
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
    columns: computed(() => shown.value.filter(({ value }) => hasButtons.value || value !== ACTIONS)),
    buttons: computed(() => (hasButtons.value ? buttons : undefined)),
    sheetName: told.sheetName,
    sheet: told.sheet ?? columns.filter(({ value }) => value !== ACTIONS),
    read,
    open() {
      choice?.recall()
      if (!isOpen) read()
    },
  }) as ShownList<Row>
}

/** After an action that can move a record to another tab: what has been read once is read again. */
export const readOpened = (lists: readonly { list: Pick<FilteredList<object>, 'count' | 'read'> }[]) =>
  Promise.all(lists.filter(({ list }) => list.count !== undefined).map(({ list }) => list.read()))

/** The tabs of a page, in this order, each with the number of records behind it. */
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
