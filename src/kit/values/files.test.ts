/*
 * Covers attachments from three sides: which contents count as pictures or can be downloaded, how
 * the file field adds, rejects and removes files, and how far pictures are scaled down.
 */
import { expect, test } from 'vitest'
import { reactive } from 'vue'
import { mount } from '../../../test/mount'
import FilePick from '../fields/FilePick.vue'
import { isPicture, savingAddress, type Attachment } from './files'
import { scaleFor } from './pictures'

// An SVG can be saved but is not shown as a picture. The "javascript:" row contains
// "data:image/png;" further on, which must not count, because both patterns are anchored to the
// start.
test.each([
  ['data:image/png;base64,AA==', true, true],
  ['data:image/svg+xml,<svg onload="alert(1)"/>', false, true],
  ['data:text/html,<script>alert(1)</script>', false, true],
  ['javascript:alert(1)//data:image/png;', false, false],
  ['https://elsewhere.example/a.png', false, false],
])('shows and saves only safe content: %s', (content_binary, shown, saved) => {
  const file = { file_name: 'a', content_binary }
  expect(isPicture(file)).toBe(shown)
  expect(Boolean(savingAddress(file))).toBe(saved)
})

test('adds files to the existing ones, names rejected files, and removes a single file', async () => {
  const state = reactive({ files: [] as Attachment[] })
  // 0.001 MB is about 1049 bytes, so the file of 2000 bytes below is too large. The handler writes
  // each new list back to `state`, from which the field gets its value.
  const person = mount(FilePick, () => ({
    accept: 'image/*,.pdf',
    maxSize: 0.001,
    modelValue: state.files,
    'onUpdate:modelValue': (files: Attachment[]) => (state.files = files),
  }))
  const names = () => state.files.map(({ file_name }) => file_name)

  await person.attach('Document Upload', new File(['1'], 'site.png', { type: 'image/png' }))
  // Files are read asynchronously, so the list has to be polled.
  await expect.poll(names).toEqual(['site.png'])
  await person.attach(
    'Document Upload',
    new File(['x'.repeat(2000)], 'large.pdf'),
    new File(['1'], 'macro.exe'),
    new File(['1'], 'Contract.PDF'),
  )
  // "Contract.PDF" is accepted because names are compared in lower case. Rejected files do not
  // keep the others in the same batch from being added.
  await expect.poll(names).toEqual(['site.png', 'Contract.PDF'])
  expect(person.text()).toContain('large.pdf is larger than 0.001 MB')
  expect(person.text()).toContain('macro.exe is not a kind of file')

  await person.click('Remove site.png')
  expect(names()).toEqual(['Contract.PDF'])
})

// The photo is scaled by 1920 / 4000 = 0.48. The long screenshot keeps a width of 1080 instead, by
// 1080 / 1366, because 1920 / 6000 would leave it only 437 pixels wide.
test.each([
  ['a photo', [4000, 3000], [1920, 1440]],
  ['a small picture', [800, 600], [800, 600]],
  ['a long screenshot', [1366, 6000], [1080, 4744]],
  ['a very long screenshot', [1080, 20000], [657, 12172]],
] as const)('scales down %s of %j pixels to %j', (_, [width, height], size) => {
  const scale = scaleFor(width, height, { longest: 1920, other: 1080 })
  expect([width, height].map((side) => Math.round(side * scale))).toEqual(size)
})
