import { computed, reactive, ref } from 'vue'
import { global_push_toast } from '@/kit/messages/toast'
import { resumable, type Step } from '@/kit/requests/chain'
import { logFailure } from '@/kit/requests/log'
import { neededRead, type NeededRead } from '@/kit/requests/needed-read'
import { FinalError } from '@/kit/requests/save-failure'
import { refreshed } from '@/kit/requests/shared-record'
import { sameId, type Id } from '@/kit/values/ids'
import { startingStatus, type ItemLevel } from '../approval'
import { decideItems, decisionSender, isAwaited, reopenItem, type ItemPurpose } from '../decisions'
import { signedIn } from '../creator'
import { itemName, longerNames } from '../item-name'
import { hasApprovers, readUnsent } from '../stored-items'
import { emptyItem, fieldsOf, type ItemFields, type StoredItem } from './item'
import type { ItemMode } from './modes'
import { useItemParts } from './use-parts'
import { useItemPicture } from './use-picture'
import { useLevels, type ItemLevels, type LevelRow } from './use-levels'
import { itemWriter, readItem } from './write-item'

export type ItemModel = ReturnType<typeof useItem>

/** Returns the step that sends the decision for which the page was opened. */
function decisionStep(id: () => Id, purpose: NonNullable<ItemPurpose>): Step {
  const send = decisionSender(purpose === 'resubmit' ? undefined : purpose.waiting)
  if (purpose === 'resubmit') {
    return {
      failure: 'The item is saved, but still on hold.',
      run: () => send(() => reopenItem(id()), ['success', 'Item Reopened Successfully']),
    }
  }
  const status = purpose.reopens ? 'Reopen' : 'Approved'
  return {
    failure: 'The item is saved, but your decision is not.',
    run: () => send(() => decideItems([purpose.waiting], status), ['info', `${status} Successfully`]),
  }
}

/** The state of an item's form, and how all of it is saved. */
export function useItem(mode: ItemMode, stored?: StoredItem, purpose: ItemPurpose = null) {
  const form = ref<ItemFields>(stored ? fieldsOf(stored) : emptyItem())
  const id = ref<Id | null>(stored?.id ?? null)
  const parts = mode.parts && useItemParts(id.value, mode.parts)
  const picture = useItemPicture(form)
  const lists = mode.lists()
  type NamedLevel = 'categories' | 'types' | 'classifications'
  /** Only `levels` contains records that were just added, but it may be narrowed to another section. */
  function nameIn(level: NamedLevel, id: Id | null) {
    const rows: LevelRow[] = [...lists[level].rows, ...levels[level].rows]
    return rows.find((row) => sameId(row.id, id))?.name
  }
  /** Returns the names that can be made from the other fields. */
  const madeNames = ({ item_category_id, item_type_id, item_classification_id, ...parts }: ItemFields) =>
    longerNames(
      itemName({ ...parts, category: nameIn('categories', item_category_id) }),
      nameIn('types', item_type_id),
      nameIn('classifications', item_classification_id),
    )
  let before = { ...form.value }
  /** Updates the name if it was made from other fields. Any other name stays. */
  const rename = () => {
    const { name } = form.value
    const place = name ? madeNames(before).indexOf(name) : -1
    if (mode.nameOf) form.value.name = mode.nameOf(form.value, levels)
    else if (place >= 0) form.value.name = madeNames(form.value)[place]!
    before = { ...form.value }
  }
  const levels: ItemLevels = useLevels(form, lists, {
    shelfLife: (days) => parts?.attributes.dk(days),
    changed: rename,
  })
  if (form.value.item_category_id) void levels.askShelfLife(true)

  const approval = reactive({
    levels: [] as ItemLevel[],
    reading: neededRead(async () => {
      if (stored) return
      const read = await mode.readLevels()
      approval.levels = read
    }) as NeededRead,
  })
  const writer = itemWriter(stored, {
    body: mode.body,
    labels: mode.labels,
    status: (creator) => startingStatus(approval.levels, creator),
  })

  const itself: Step = {
    failure: 'The item was not saved.',
    sends: () => form.value,
    async run(sent: ItemFields) {
      // Someone may have become an approver since the page was opened.
      if (!id.value) approval.levels = await refreshed(approval.levels, mode.readLevels)
      id.value = await writer.write(sent)
      if (mode.stored) global_push_toast('success', mode.stored)
    },
  }
  const rows: Step[] = parts
    ? [
        {
          failure: 'The item is saved, but its units, attributes and storage places are not.',
          sends: () => parts.rows(id.value),
          async run(sent) {
            await parts.store(id.value!, sent)
            global_push_toast('success', 'Saved Successfully!')
          },
        },
      ]
    : []
  const opening: Step = {
    failure: 'The item is saved, but was not sent for approval.',
    isStored: () => hasApprovers(id.value!),
    run: () => mode.openApproval(approval.levels, id.value!),
  }
  /**
   * Sends a saved item for approval if its creator closed the page before that was done. Without approvers,
   * the item would wait forever.
   */
  const completing: Step = {
    failure: 'The item is saved, but was not sent for approval.',
    async run() {
      const item = await readUnsent(stored!).catch((error: unknown) =>
        logFailure('Approvers of an item', error),
      )
      if (!item || !sameId(item.created_by, signedIn().userId)) return
      await mode.openApproval(await mode.readLevels(), item.id)
    },
  }
  const pictured: Step = {
    failure: 'The item is saved, but its picture is not.',
    sends: () => picture.chosen?.name,
    run: () => picture.report(),
  }
  const isDecided = Boolean(purpose) || stored?.approved_status === 'Approved'
  /** Returns the steps of a save. `approval` is empty if the item does not have to be sent for approval. */
  const chainOf = (approval: Step[]) =>
    resumable([
      itself,
      ...mode.follow({ rows, approval }, () => ({ id: id.value!, name: form.value.name })),
      ...(purpose ? [decisionStep(() => id.value!, purpose)] : []),
      pictured,
    ])

  let isTried = false
  /**
   * Stops the save if someone else has decided on the item. After the first attempt, a new status may come
   * from this page, so it is not checked again.
   */
  async function checkDecision() {
    if (!stored || !purpose || isTried) return
    const { approved_status } = await refreshed(stored, () => readItem(stored.id))
    if (approved_status !== stored.approved_status || !isAwaited(purpose, approved_status))
      throw new FinalError('This item is no longer waiting for you. Check it in its list.')
    isTried = true
  }
  let chain = chainOf(stored ? (isDecided ? [] : [completing]) : [opening])

  return reactive({
    form,
    id,
    levels,
    parts,
    picture,
    approval,
    rename,
    /** Whether everything that a save needs is loaded. */
    isKnown: computed(() => [approval.reading, ...levels.reads].every(({ state }) => state === 'done')),
    /** Whether the last attempt saved only part of the item. */
    isHalfStored: () => chain.hasBegun,
    clash: () => writer.clash(form.value, parts?.vendorCodes.codes ?? []),

    /** Reloads what belongs to the saved item, to continue with it. */
    reopen: () => parts?.reopen(id.value!),

    /**
     * Saves what is missing or has changed since the last attempt. After a complete save, the next one sends
     * everything again.
     */
    async save() {
      await checkDecision()
      await parts?.refresh()
      await picture.store(id.value)
      await chain.press()
      chain = chainOf([])
    },
  })
}
