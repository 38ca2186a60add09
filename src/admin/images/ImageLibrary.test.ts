/*
 * Checks uploads to the image library through the page, from choosing files to the stored rows,
 * and separately which texts count as a picture address.
 */
import { expect, it } from 'vitest'
import { openClient } from '../../../test/client'
import { isPictureAddress } from './picture-address'

const as = 'owner' as const

/** Returns a file of the given size that begins like a PNG image. */
const picture = (name: string, size: number) => {
  const content = new Uint8Array(size)
  // These four bytes begin the PNG signature; the rest of the content stays zero.
  content.set([0x89, 0x50, 0x4e, 0x47])
  return new File([content], name, { type: 'image/png' })
}

it('rejects other files and large pictures, and keeps an existing picture of the same name', async () => {
  const client = await openClient('/image', { as })
  await client.click('Upload image')
  await client.click('Upload')
  await client.see('No image chosen')
  await client.click('OK')

  const workbook = new File(['PK'], 'lifts.xlsx')
  // The sizes lie on either side of the limit: 1449616 bytes are accepted, one more is not. The
  // workbook is refused when it is attached, but the large picture only on upload, where it holds
  // up the other one until it is removed.
  await client.attach('Choose image', workbook, picture('large.png', 1449617), picture('lift.png', 1449616))
  await client.see('lifts.xlsx is not a kind of file that can be added here')
  await client.see('lift.png')
  await client.click('Upload')
  await client.see('Please upload the images of size less than 1 Mb')
  await client.click('OK')
  await client.click('Remove large.png')
  await client.click('Upload')
  await client.see('Image uploaded')
  // The existing picture of the same name is kept.
  await client.see('lift (2).png')
  // Each row must refer to a file of its own, or one picture would replace another.
  const files = client.backend.rows('image').map(({ file }) => file)
  expect(new Set(files).size).toBe(files.length)
})

// The ending must have two to six lower-case letters, so "COM" and the "c" of "a.b.c" fail. Text
// around an address does no harm.
it.each([
  ['picture.png', true],
  ['the one at pictures.example.com, please', true],
  ['HTTPS://EXAMPLE.COM', false],
  ['no dot', false],
  ['a.b.c', false],
])('accepts "%s" as an address: %s', (text, isOne) => expect(isPictureAddress(text)).toBe(isOne))
