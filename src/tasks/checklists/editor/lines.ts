import { computed, reactive, ref, shallowReactive } from 'vue'
import { logFailure } from '@/kit/requests/log'
import { reasonOf } from '@/kit/requests/save-failure'
import { sameId, type Id } from '@/kit/values/ids'
import type { EditedRow } from '../row-actions'

/** A task or subtask as returned by the server. */
export interface StoredLine extends EditedRow {
  id: Id
  name: string | null
  description?: string | null
  tbl_kpi_additions_id?: Id[] | null
  /** Position, starting at 1. */
  display_order?: number | null
  /** In cases, the task or subtask that has to be done first. */
  dependent_on?: Id | null
}

/** A task or subtask being edited. Its id is 0 until it is saved. */
export interface Line extends EditedRow {
  /** Identifies the line, even before it is saved. */
  key: number
  name: string
  /** The saved name. */
  stored: string
  description?: string | null
  tbl_kpi_additions_id?: Id[] | null
  /** The saved position. */
  display_order?: number | null
  dependent_on?: Id | null
}

export interface LineTable {
  /** Resolves when new lines can be saved, for example because their checklist exists. */
  ready?(): Promise<unknown>
  read(): Promise<StoredLine[]>
  /** Saves the name and, if the line has moved, its position (from 1). Some tables always save both. */
  update(line: Line, place: number, isMoved: boolean): Promise<unknown>
  create(line: Line, place: number): Promise<Id>
  /** Runs after a new line is saved, even if the response was lost. It can be retried. */
  follow?(line: Line): Promise<unknown>
  /** Whether the list is reloaded after a line is created, because new lines get more than their name. */
  readsNew?: boolean
}

let lastKey = 0
const newLine = (): Line => ({ key: ++lastKey, id: 0, name: '', stored: '' })

/**
 * Saves lines when the user leaves them. A line has only one request at a time, so it is never created twice.
 * What fails is kept and retried after the next successful save.
 */
export function useLines(table: LineTable) {
  const lines = ref<Line[]>([])
  const state = ref<'reading' | 'failed' | 'read'>('reading')
  const problem = ref('')
  const running = shallowReactive(new Map<number, Promise<void>>())
  /** Lines that were moved and not saved since. */
  const moved = shallowReactive(new Set<number>())
  /** New lines for which `follow` still has to run. */
  const followed = shallowReactive(new Set<number>())
  /** The names under which new lines may have been saved although no response has arrived. */
  const uncertain = new Map<number, string>()
  /** Resolves once the latest lines have been loaded, or loading them has failed. */
  let latest = Promise.resolve()

  const isUnsaved = ({ key, name, stored }: Line) =>
    name.trim() !== '' && (name !== stored || moved.has(key) || followed.has(key))
  const unsaved = computed(() => lines.value.filter(isUnsaved))

  function read() {
    state.value = 'reading'
    // The places of new lines depend on those that are still loading.
    return (latest = refresh())
  }

  /** Reloads the lines while the user continues to type. */
  async function refresh() {
    try {
      await readStored()
      state.value = 'read'
    } catch (error) {
      logFailure('Lines', error)
      state.value = 'failed'
    }
  }

  /** Starts with an empty list instead of loading one. */
  const begin = () => void (state.value = 'read')

  const byId = () => new Map(lines.value.filter(({ id }) => id).map((line) => [String(line.id), line]))

  /**
   * Updates the lines from the server. New lines, their order on the screen and unfinished typing stay. So does
   * what was saved or deleted since the request, because the response may be older.
   */
  async function readStored() {
    const before = new Map([...byId()].map(([id, { stored }]) => [id, stored]))
    const rows = await table.read()
    const known = byId()
    // An empty response can also mean that the server did not find the list.
    if (!rows.length && known.size) return
    const added = lines.value.filter(({ id }) => !id)
    const current = rows.filter(({ id }) => known.has(String(id)) || !before.has(String(id)))
    const taken = current.map((row) => {
      const held = known.get(String(row.id))
      const isNewer = held && held.stored !== before.get(String(row.id))
      const name = isNewer ? held.stored : (row.name ?? '')
      const line =
        held ?? added.find((line) => !line.id && uncertain.get(line.key) === name) ?? reactive(newLine())
      const isTyped = line.name !== line.stored
      Object.assign(line, { ...row, name: isTyped && line.name !== name ? line.name : name, stored: name })
      uncertain.delete(line.key)
      return line
    })
    const keys = new Set(taken.map(({ key }) => key))
    const isKept = ({ key, id }: Line) => keys.has(key) || !before.has(String(id))
    lines.value.filter((line) => !isKept(line)).forEach(forget)
    const kept = lines.value.filter(isKept)
    for (const { key } of kept) keys.delete(key)
    // Lines that others have added go above the empty one, and those loaded first go above all new lines.
    const end = known.size ? kept.findLastIndex(({ id, name }) => id || name) + 1 : 0
    lines.value = kept.toSpliced(end, 0, ...taken.filter(({ key }) => keys.has(key)))
  }

  /** Loads the latest names, because the requests for a new order contain them, too. Saving waits for this. */
  function readNames() {
    latest = readStored().catch((error) => logFailure('Lines', error))
  }

  /** Keeps a deleted line from being saved. */
  function forget(line: Line) {
    line.name = line.stored
    moved.delete(line.key)
  }

  const placeOf = (line: Line) => lines.value.findIndex(({ key }) => key === line.key) + 1

  const isDisplaced = (line: Line) =>
    Boolean(line.id && line.display_order) && Number(line.display_order) !== placeOf(line)

  async function write(line: Line) {
    await table.ready?.()
    await latest
    if (!isUnsaved(line)) return
    if (!line.id && uncertain.has(line.key)) await readStored()
    const { name } = line
    const isMoved = moved.delete(line.key) || isDisplaced(line)
    if (line.id && (name !== line.stored || isMoved)) {
      await table.update(line, placeOf(line), isMoved).catch((error) => {
        if (isMoved) moved.add(line.key)
        throw error
      })
      line.stored = name
      line.display_order = placeOf(line)
      keepOrder()
    } else if (!line.id) {
      uncertain.set(line.key, name)
      if (table.follow) followed.add(line.key)
      line.id = await table.create(line, placeOf(line))
      uncertain.delete(line.key)
      line.stored = name
      line.display_order = placeOf(line)
      if (table.readsNew) await refresh()
      keepOrder()
    }
    if (!followed.has(line.key)) return
    await table.follow!(line)
    followed.delete(line.key)
  }

  async function run(line: Line) {
    try {
      while (isUnsaved(line)) await write(line)
    } catch (error) {
      logFailure('Line', error)
      problem.value = reasonOf(error)
      return
    } finally {
      running.delete(line.key)
    }
    const others = unsaved.value.filter(({ key }) => !running.has(key))
    if (problem.value && others.length) void saveAll(others)
    else if (!others.length) problem.value = ''
  }

  function start(line: Line) {
    const work = running.get(line.key) ?? run(line)
    running.set(line.key, work)
    return work
  }

  /** Saves a line if it has changed. An empty name is replaced by the saved one. */
  async function save(line: Line) {
    if (line.id && !line.name.trim()) line.name = line.stored
    if (isUnsaved(line)) await start(line)
  }

  /** Saves all unsaved lines. Returns whether nothing is left unsaved. */
  async function saveAll(some: readonly Line[] = unsaved.value) {
    problem.value = ''
    await Promise.all([...running.values(), ...some.map(save)])
    return unsaved.value.length === 0
  }

  function savePlaces(some: readonly Line[]) {
    const written = some.filter(({ name }) => name.trim())
    for (const { key } of written) moved.add(key)
    return Promise.all(written.map(start))
  }

  /** Saves the order of the lines on the screen. */
  function saveOrder() {
    readNames()
    return savePlaces(lines.value)
  }

  /** Closes gaps in the order. Otherwise, a line added at the end could precede others. */
  function keepOrder() {
    const displaced = lines.value.filter((line) => isDisplaced(line) && !running.has(line.key))
    if (!displaced.length) return
    readNames()
    void savePlaces(displaced)
  }

  function add(after?: Line) {
    const line = reactive(newLine())
    lines.value = lines.value.toSpliced(after ? placeOf(after) : lines.value.length, 0, line)
    return line
  }

  const type = (line: Line, name: string) => (line.name = name)
  const arrange = (arranged: Line[]) => (lines.value = arranged)
  function drop(id: Id) {
    lines.value.filter((line) => sameId(line.id, id)).forEach(forget)
    lines.value = lines.value.filter((line) => !sameId(line.id, id))
    keepOrder()
  }

  /** Removes a line that is not saved yet. Returns false if it turns out to be saved. */
  async function dropNew(gone: Line) {
    if (uncertain.has(gone.key)) await running.get(gone.key)
    if (gone.id) return false
    gone.name = ''
    lines.value = lines.value.filter(({ key }) => key !== gone.key)
    return true
  }

  /** Resolves when no line is being saved. */
  const settled = async () => void (await Promise.all(running.values()))

  const isBusy = ({ key }: Line) => running.has(key)

  return reactive({
    lines,
    state,
    /** Why lines could not be saved. */
    problem,
    unsaved,
    begin,
    read,
    save,
    saveAll,
    settled,
    saveOrder,
    add,
    type,
    arrange,
    drop,
    dropNew,
    isBusy,
  })
}
