/*
 * Tests forms with questions and the upload of evidence, from the functions that prepare the lines
 * to the mounted form and dialog. A record goes into `openformdetails`, the simulated person
 * answers, and the promise it returned gives the lines, or null after "Close". The record itself
 * carries the answers from one opening to the next, so the steps within a test build on each
 * other. File reading is replaced in one test to control when it ends.
 */
import { expect, test, vi } from 'vitest'
import { defineComponent, h, reactive } from 'vue'
import { afterThisTest } from '../../../test/cleanup'
import { mount } from '../../../test/mount'
import { settle } from '../../../test/person'
import {
  addedLine,
  choicesOf,
  isMandatory,
  openingLines,
  type Answer,
  type AnswerLine,
  type Asking,
} from './answer-lines'
import { toasts } from '../messages/toast'
import AnswerForm from './AnswerForm.vue'
import EvidenceDialog from './EvidenceDialog.vue'
import { useAnswers, type AnswerHost } from './use-answers'
import { useEvidence, type EvidenceFile } from './use-evidence'

const question = (field_name: string, field_type: string, more: Partial<Answer> = {}): Answer => ({
  field_name,
  field_type,
  option_list: null,
  yes_no: null,
  optional_or_mad: 0,
  ipval: '',
  ...more,
})
/**
 * The space after the comma is deliberate test data: it belongs to the second choice and must
 * still be there in the saved answer.
 */
const weather = question('Weather', 'List', { option_list: 'Dry, Rain', optional_or_mad: '1' })
const clean = question('Clean', 'Yes/No', { yes_no: 'Yes,No' })

// The last entry of a case lists the expected answers, one inner list per line of the form.
test.each<[string, Asking, (string | null | undefined)[][]]>([
  ['no form', { form_data: null }, []],
  [
    'a form without questions, despite earlier answers',
    { form_data: [], completed_form_data: [{ form_data: [clean] }] },
    [],
  ],
  ['a new form', { form_data: [weather, clean], completed_form_data: [] }, [['', '']]],
  [
    'a form that was answered before',
    {
      form_data: [clean],
      completed_form_data: ['Yes', null].map((ipval) => ({ form_data: [{ ...clean, ipval }] })),
    },
    [['Yes'], ['']],
  ],
])('opens with the right lines: %s', (_, work, answers) => {
  expect(openingLines(work).map(({ form_data }) => form_data.map(({ ipval }) => ipval))).toEqual(answers)
})

test('keeps the choices as written, and copies a line without its answers', () => {
  const [line] = openingLines({ form_data: [{ ...weather, ipval: 'Dry', invertform_radio: true }] })
  expect(line!.form_data.map(choicesOf)).toEqual([['Dry', ' Rain']])
  // Splitting an empty text gives one empty word, which `choicesOf` filters out.
  expect(choicesOf({ ...clean, yes_no: '' })).toEqual([])
  expect(
    [1, '1', 0, '0', null, ''].map((optional_or_mad) => isMandatory({ ...clean, optional_or_mad })),
  ).toEqual([true, true, false, false, false, false])

  // The choices are a list here because `openingLines` has already split them. The answer 'Dry'
  // and the flag for inverted forms are not carried over to an added line.
  const copy = { ...weather, option_list: ['Dry', ' Rain'], ipval: '', date_menu: '' }
  expect(addedLine(line!).form_data).toEqual([copy])
  expect(addedLine(line!, 'a-b-c').form_data).toEqual([{ ...copy, is_delete: false, unique_ids: 'a-b-c' }])
})

/** Mounts the answer form for a record. */
function answerHere(work: Asking, host: Partial<AnswerHost<Asking>> = {}) {
  // `host` is spread last, so a test can replace any of these defaults.
  const sheet = useAnswers<Asking>({
    titleOf: () => 'Generator',
    layout: 'rows',
    inverted: 'columns',
    keysLines: true,
    ...host,
  })
  const person = mount(AnswerForm, () => ({ answers: sheet }))
  return { person, ask: () => sheet.openformdetails(work) }
}

const answersIn = (lines: AnswerLine[] | null) =>
  lines?.map(({ form_data }) => form_data.map(({ ipval }) => ipval))

test('checks every line, and keeps saved answers until the form is closed without saving', async () => {
  // The same object is opened three times below, since `openformdetails` writes the answers back
  // into its `completed_form_data`.
  const work: Asking = { form_data: [question('Litres', 'Numeric', { optional_or_mad: 1 }), weather, clean] }
  const { person, ask } = answerHere(work)
  // Not awaited yet: the promise stays open until "Save" or "Close" ends the form.
  const answers = ask()
  await person.see('Generator')
  await person.click('Save')
  await person.see('Field is required')

  await person.fill('Litres', '12.5')
  await person.choose('Weather', 'Rain')
  await person.click('Add')
  await person.click('Add')
  // As a table, the form shows the question once as a heading, however many lines it has.
  expect(person.text().match(/Litres/g)).toHaveLength(1)
  const [, second, third] = document.querySelectorAll<HTMLInputElement>('[aria-label="Litres"]')
  for (const [field, text] of [
    [second!, '2'],
    [third!, '3'],
  ] as const) {
    // Three fields share one label, so these two are set directly. Setting `value` fires no event
    // by itself, and the form learns of the text through `input`.
    field.value = text
    field.dispatchEvent(new Event('input', { bubbles: true }))
  }
  await person.click('Remove')
  // The third line has moved up with its own answer, so the values belong to their lines and not
  // to positions.
  expect(document.querySelectorAll<HTMLInputElement>('[aria-label="Litres"]')[1]!.value).toBe('3')
  await person.click('Save')
  await person.see('Field is required')
  await person.click('Remove')
  await person.click('No')
  await person.click('Save')
  // One line is left after both removals. ' Rain' keeps its space although the person chose it as
  // 'Rain'.
  expect(answersIn(await answers)).toEqual([['12.5', ' Rain', 'No']])

  const again = ask()
  await settle()
  expect(await person.valueOf('Litres')).toBe('12.5')
  await person.click('Close')
  expect(await again).toBeNull()

  // "Close" has set the saved answers to null, so the form starts from the questions again. Those
  // are still blank because typing went into copies.
  void ask()
  await settle()
  expect(await person.valueOf('Litres')).toBe('')
})

test('continues in an added line, does not save on Enter, and removes one line with a double-click', async () => {
  const { person, ask } = answerHere({ form_data: [question('Litres', 'Numeric')] })
  void ask()
  await person.see('Generator')
  await person.click('Add')
  await person.click('Add')
  const fields = () => [...document.querySelectorAll('[aria-label="Litres"]')]
  expect(document.activeElement).toBe(fields()[2])
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
  // `dispatchEvent` returns false if a handler has prevented the default action, which for Enter
  // could be sending the form.
  expect(fields()[2]!.dispatchEvent(enter)).toBe(false)

  // `detail` counts the clicks of a double-click. The second one must do nothing, or it would
  // remove the line that moved up: three lines become two, not one.
  for (const detail of [1, 2]) {
    const remove = document.querySelector<HTMLElement>('[title="Remove"]')!
    // A dispatched click does not move the focus as a real one does, so it is put on the button
    // first.
    if (detail === 1) remove.focus()
    remove.dispatchEvent(new MouseEvent('click', { detail }))
    await settle()
  }
  expect(fields()).toHaveLength(2)
  expect(document.activeElement).toBe(fields()[1]!.closest('.line'))
})

test('does not open a form without questions', async () => {
  const { person, ask } = answerHere({ form_data: [] })
  // An empty list, unlike null, lets the caller tell "nothing to ask" from a form that was closed.
  expect(await ask()).toEqual([])
  expect(person.reads('Generator')).toBe(false)
})

test('adds evidence to the record it was chosen for, however long the file takes to read', async () => {
  // The replaced method keeps each reader and does not read, so the file stays unfinished until
  // the test calls `onload`.
  const readers: FileReader[] = []
  const reading = vi.spyOn(FileReader.prototype, 'readAsDataURL').mockImplementation(function (
    this: FileReader,
  ) {
    readers.push(this)
  })
  afterThisTest(() => reading.mockRestore())
  const old: EvidenceFile = { file_name: 'old.png', content_binary: 'data:image/png;base64,AA==', data: {} }
  const bad: EvidenceFile = { file_name: 'bad.png', content_binary: 'https://elsewhere.test/x.png', data: {} }
  const sent = [old, bad]
  const [pump, lift] = [
    reactive({ name: 'Pump', file_details: sent }),
    reactive({ name: 'Lift', file_details: null }),
  ]
  const evidence = useEvidence<{ name: string }>(({ name }) => name)
  const person = mount(
    defineComponent(() => () => h(EvidenceDialog, { evidence })),
    () => ({}),
  )

  evidence.openuploaddialog(pump)
  await person.see('Upload - Pump')
  const addresses = [...document.querySelectorAll('li a')].map((link) => link.getAttribute('href'))
  // The file with a web address instead of embedded data gets a link without a target, and no
  // picture.
  expect(addresses).toEqual([old.content_binary, old.content_binary, null])
  expect(document.querySelectorAll('li img')).toHaveLength(1)

  await person.attach('Upload', new File(['a'], 'new.pdf'))
  await person.click('Remove old.png')
  await person.click('OK')
  // Opened for another record while new.pdf is still being read: the file must end up with Pump,
  // not with Lift.
  evidence.openuploaddialog(lift)
  const allRead = evidence.allRead()
  const [reader] = readers
  // `result` has no setter, so the value is defined on the reader itself. `onload` gets an empty
  // event, so the code under test has to assign that property and read the result from the reader.
  Object.defineProperty(reader, 'result', { value: 'data:application/pdf;base64,YQ==' })
  reader!.onload!({} as ProgressEvent<FileReader>)
  await allRead
  expect(pump.file_details).toEqual([
    bad,
    { file_name: 'new.pdf', content_binary: 'data:application/pdf;base64,YQ==', data: {} },
  ])
  // The list the record came with is unchanged; the record has received a new one.
  expect(sent).toEqual([old, bad])
  expect(lift.file_details).toBeNull()
  await person.see('Upload - Lift')
  expect(person.reads('new.pdf')).toBe(false)
})

test('names a file that is too large and leaves it out', async () => {
  const evidence = useEvidence<{ name: string }>(({ name }) => name)
  const pump = reactive({ name: 'Pump', file_details: null })
  evidence.openuploaddialog(pump)
  evidence.onFilePickedForJson([
    new File([new Uint8Array(11 * 1024 * 1024)], 'lift.mp4'),
    new File(['a'], 'a.pdf'),
  ])
  await evidence.allRead()
  // 11 MB is over the limit of 10, but the small file after it is still taken.
  expect(evidence.file_details_upload.map(({ file_name }) => file_name)).toEqual(['a.pdf'])
  // `splice(0)` also empties the shared list of messages, so none is left for a later test.
  expect(toasts.splice(0).map(({ message }) => message)).toEqual(['lift.mp4 is larger than 10 MB'])
})
