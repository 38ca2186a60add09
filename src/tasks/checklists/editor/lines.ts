import { computed, reactive, ref, shallowReactive } from 'vue'
import { logFailure } from '@/kit/requests/log'
import { reasonOf } from '@/kit/requests/save-failure'
import { sameId, type Id } from '@/kit/values/ids'
import type { EditedRow } from '../row-actions'

/** A task or subtask as its list gives it. */
export interface StoredLine extends EditedRow {
  id: Id
  name: string | null
  description?: string | null
  tbl_kpi_additions_id?: Id[] | null
  /** Its place, from 1. */
  display_order?: number | null
}

/** A task or subtask while its name is typed; its id is 0 until it is stored. */
export interface Line extends EditedRow {
  /** Tells the lines apart, stored or not. */
  key: number
  name: string
  /** The name as it is stored. */
  stored: string
  description?: string | null
  tbl_kpi_additions_id?: Id[] | null
  /** The place under which it is stored. */
  display_order?: number | null
}

export interface LineTable {
  /** Ends once there is something to which new lines can belong. */
  ready?(): Promise<unknown>
  read(): Promise<StoredLine[]>
  /** Writes the name, and after a change of order the place as well, counted from 1. */
  update(line: Line, place: number, isMoved: boolean): Promise<unknown>
  create(line: Line, place: number): Promise<Id>
  /** What is to be done once a new line is stored, be it that nobody has said so. It can be tried again. */
  follow?(line: Line): Promise<unknown>
  /** A new line gets more than its name: the list is read again. */
  readsNew?: boolean
}

let lastKey = 0
const newLine = (): Line => ({ key: ++lastKey, id: 0, name: '', stored: '' })

/**
 * Lines that are stored as they are left. Each has one request at a time: what is typed meanwhile is written after it,
 * so that no line is created twice. What could not be written stays, and is tried again with the next line that works.
 */
export function useLines(table: LineTable) {
  const lines = ref<Line[]>([])
  const state = ref<'reading' | 'failed' | 'read'>('reading')
  const problem = ref('')
  const running = shallowReactive(new Map<number, Promise<void>>())
  /** Lines that have been moved and not written since. */
  const moved = shallowReactive(new Set<number>())
  /** New lines for which there is more to do than to store them. */
  const followed = shallowReactive(new Set<number>())
  /** The names under which new lines may be stored although nobody has said so yet. */
  const uncertain = new Map<number, string>()

  const isUnsaved = ({ key, name, stored }: Line) =>
    name.trim() !== '' && (name !== stored || moved.has(key) || followed.has(key))
  const unsaved = computed(() => lines.value.filter(isUnsaved))

  function read() {
    state.value = 'reading'
    return refresh()
  }

  /** Reads the lines again while more are typed. */
  async function refresh() {
    try {
      await readStored()
      state.value = 'read'
    } catch (error) {
      logFailure('Lines', error)
      state.value = 'failed'
    }
  }

  /** A list that starts without any lines. */
  const begin = () => void (state.value = 'read')

  /**
   * Brings the lines in line with what is stored; those not stored when it was asked stay, and so do the order on the
   * screen and what is being typed.
   */
  async function readStored() {
    const before = new Set(lines.value.filter(({ id }) => id).map(({ key }) => key))
    const stored = await table.read()
    const known = new Map(lines.value.filter(({ id }) => id).map((line) => [String(line.id), line]))
    const added = lines.value.filter(({ id }) => !id)
    const taken = stored.map((row) => {
      const name = row.name ?? ''
      const line =
        known.get(String(row.id)) ??
        added.find((line) => !line.id && uncertain.get(line.key) === name) ??
        reactive(newLine())
      const isTyped = line.name !== line.stored
      Object.assign(line, { ...row, name: isTyped && line.name !== name ? line.name : name, stored: name })
      uncertain.delete(line.key)
      return line
    })
    const keys = new Set(taken.map(({ key }) => key))
    const kept = lines.value.filter(({ key }) => keys.has(key) || !before.has(key))
    for (const { key } of kept) keys.delete(key)
    lines.value = [...kept, ...taken.filter(({ key }) => keys.has(key))]
  }

  const placeOf = (line: Line) => lines.value.findIndex(({ key }) => key === line.key) + 1

  const isDisplaced = (line: Line) =>
    Boolean(line.id && line.display_order) && Number(line.display_order) !== placeOf(line)

  async function write(line: Line) {
    await table.ready?.()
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
      void keepOrder()
    } else if (!line.id) {
      uncertain.set(line.key, name)
      if (table.follow) followed.add(line.key)
      line.id = await table.create(line, placeOf(line))
      uncertain.delete(line.key)
      line.stored = name
      line.display_order = placeOf(line)
      if (table.readsNew) await refresh()
      void keepOrder()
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

  /** Stores a line whose name has changed; one whose name was emptied bears the stored name again. */
  async function save(line: Line) {
    if (line.id && !line.name.trim()) line.name = line.stored
    if (isUnsaved(line)) await start(line)
  }

  /** Answers whether everything is stored afterwards. */
  async function saveAll(some: readonly Line[] = unsaved.value) {
    problem.value = ''
    await Promise.all([...running.values(), ...some.map(save)])
    return unsaved.value.length === 0
  }

  /** Stores the order in which the lines stand. */
  function saveOrder(some: readonly Line[] = lines.value) {
    const written = some.filter(({ name }) => name.trim())
    for (const { key } of written) moved.add(key)
    return Promise.all(written.map(start))
  }

  /** Gives those their place that have moved up behind deleted ones: a line written at the end would come before them. */
  const keepOrder = () => saveOrder(lines.value.filter((line) => isDisplaced(line) && !running.has(line.key)))

  function add(after?: Line) {
    const line = reactive(newLine())
    lines.value = lines.value.toSpliced(after ? placeOf(after) : lines.value.length, 0, line)
    return line
  }

  const type = (line: Line, name: string) => (line.name = name)
  const arrange = (arranged: Line[]) => (lines.value = arranged)
  function drop(id: Id) {
    lines.value = lines.value.filter((line) => !sameId(line.id, id))
    void keepOrder()
  }

  /** Takes out a line that is not stored; answers whether it was one, for it may just be on its way. */
  async function dropNew(gone: Line) {
    if (uncertain.has(gone.key)) await running.get(gone.key)
    if (gone.id) return false
    gone.name = ''
    lines.value = lines.value.filter(({ key }) => key !== gone.key)
    return true
  }

  /** Ends once no line is on its way any more. */
  const settled = async () => void (await Promise.all(running.values()))

  const isBusy = ({ key }: Line) => running.has(key)

  return reactive({
    lines,
    state,
    /** Why lines are not stored. */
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
