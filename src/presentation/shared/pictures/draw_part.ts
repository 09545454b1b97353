interface Part {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

/** In pixels. Larger pictures would be reduced to this size before their upload anyway. */
const longestSide = 1024
const quality = 0.9

/** Returns a part of a picture as a JPEG. `scale`: how many pixels of the picture make one unit of the part. */
export async function drawPart(
  picture: HTMLImageElement,
  { left, top, width, height }: Part,
  scale: number,
): Promise<Blob> {
  const shrink = Math.min(1, longestSide / (Math.max(width, height) * scale))
  const canvas = new OffscreenCanvas(
    Math.max(1, Math.round(width * scale * shrink)),
    Math.max(1, Math.round(height * scale * shrink)),
  )
  const context = canvas.getContext('2d')
  if (!context) throw new Error('There is nothing to draw on.')
  // Makes transparent areas white. In a JPEG, they would otherwise be black.
  context.fillStyle = 'white'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.imageSmoothingQuality = 'high'
  const source = [left, top, width, height].map((each) => each * scale) as [number, number, number, number]
  context.drawImage(picture, ...source, 0, 0, canvas.width, canvas.height)
  return canvas.convertToBlob({ type: 'image/jpeg', quality })
}
