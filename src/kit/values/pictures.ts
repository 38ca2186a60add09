/**
 * Returns a picture as a JPEG, scaled down until no side is longer than `longestSide`. Returns the original
 * if that is the smaller file.
 */
export async function scaledDown(file: File, longestSide: number): Promise<File> {
  const picture = await createImageBitmap(file)
  const scale = Math.min(1, longestSide / Math.max(picture.width, picture.height))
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
