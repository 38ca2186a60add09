/** iPhones turn pictures with many more pixels black. */
const MOST_PIXELS = 8_000_000

/** The size to which a picture is scaled down, in pixels. */
export interface PictureSize {
  /** The most that the longer side may have. */
  longest: number
  /** The shorter side is not scaled below this, even if the longer one then exceeds `longest`. */
  other?: number
}

/** Returns the factor that scales a picture down to this size, or 1 if it is small enough. */
export function scaleFor(width: number, height: number, { longest, other = 0 }: PictureSize): number {
  const scale = Math.max(longest / Math.max(width, height), other / Math.min(width, height))
  return Math.min(1, scale, Math.sqrt(MOST_PIXELS / (width * height)))
}

/** Returns a picture as a JPEG, scaled down to this size. Returns the original if that is the smaller file. */
export async function scaledDown(file: File, size: PictureSize): Promise<File> {
  const picture = await createImageBitmap(file)
  const scale = scaleFor(picture.width, picture.height, size)
  const canvas = new OffscreenCanvas(
    Math.max(1, Math.round(picture.width * scale)),
    Math.max(1, Math.round(picture.height * scale)),
  )
  const paper = canvas.getContext('2d')!
  // Transparent parts would turn black.
  paper.fillStyle = 'white'
  paper.fillRect(0, 0, canvas.width, canvas.height)
  paper.imageSmoothingQuality = 'high'
  paper.drawImage(picture, 0, 0, canvas.width, canvas.height)
  picture.close()

  const drawn = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.85 })
  if (drawn.size >= file.size) return file
  return new File([drawn], file.name.replace(/(\.[^.]*)?$/, '.jpg'), { type: drawn.type })
}
