import { crc32, deflateSync } from 'node:zlib'

/** Returns a chunk of a PNG file: its length, type, content and checksum. */
function chunk(kind: string, content: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(kind, 'latin1'), content])
  const [length, sum] = [Buffer.alloc(4), Buffer.alloc(4)]
  length.writeUInt32BE(content.length)
  sum.writeUInt32BE(crc32(body))
  return Buffer.concat([length, body, sum])
}

const SIZE = 120
type Colour = readonly [red: number, green: number, blue: number]
const PAPER: Colour = [238, 242, 248]

/** Draws a square PNG. `shape` says which points are in colour, with both coordinates from -1 to 1. */
export function drawPicture(colour: Colour, shape: (x: number, y: number) => boolean): Buffer {
  const head = Buffer.alloc(13)
  head.writeUInt32BE(SIZE, 0)
  head.writeUInt32BE(SIZE, 4)
  head.set([8, 2], 8)
  const place = (pixel: number) => (pixel / (SIZE - 1)) * 2 - 1
  const lines = Array.from({ length: SIZE }, (_, y) => [
    0,
    ...Array.from({ length: SIZE }, (_, x) => (shape(place(x), place(y)) ? colour : PAPER)).flat(),
  ])
  return Buffer.concat([
    Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
    chunk('IHDR', head),
    chunk('IDAT', deflateSync(Buffer.from(lines.flat()))),
    chunk('IEND', Buffer.alloc(0)),
  ])
}
