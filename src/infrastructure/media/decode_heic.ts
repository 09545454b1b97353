import createLibheif from 'libheif-js/libheif-wasm/libheif-bundle.mjs'

/**
 * Decodes HEIC, the format of some phones' photos, which browsers cannot read. Returns null if the decoder cannot read
 * the file either.
 */
export async function decodeHeic(file: Blob): Promise<ImageBitmap | null> {
  const { HeifDecoder } = createLibheif()
  const [image] = new HeifDecoder().decode(new Uint8Array(await file.arrayBuffer()))
  if (!image) return null
  const pixels = new ImageData(image.get_width(), image.get_height())
  const drawn = await new Promise<ImageData | null>((resolve) => image.display(pixels, resolve))
  image.free()
  return drawn && createImageBitmap(drawn)
}
