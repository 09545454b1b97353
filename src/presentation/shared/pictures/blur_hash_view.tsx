import { decode, isBlurhashValid } from 'blurhash'
import { useLayoutEffect, useRef } from 'react'

/** In pixels. Enough for the few colours of a blur hash, and decoded in a fraction of a millisecond. */
const side = 16

/** The blurred preview of a picture that has not loaded yet. It fills its container; an invalid hash shows nothing. */
export function BlurHashView({ blurHash }: { blurHash: string }) {
  const canvas = useRef<HTMLCanvasElement>(null)
  useLayoutEffect(() => {
    const context = canvas.current?.getContext('2d')
    if (!context || !isBlurhashValid(blurHash).result) return
    const pixels = new Uint8ClampedArray(decode(blurHash, side, side))
    context.putImageData(new ImageData(pixels, side, side), 0, 0)
  }, [blurHash])
  return (
    <canvas
      ref={canvas}
      aria-hidden
      width={side}
      height={side}
      style={{ position: 'absolute', inset: 0, width: '100%', height: '100%' }}
    />
  )
}
