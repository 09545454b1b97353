import { decode, isBlurhashValid } from 'blurhash'
import { useLayoutEffect, useRef } from 'react'

/** Enough for so few colours, and a fraction of a millisecond of work. */
const side = 16

/** The blurred outline of a picture that is not here yet. It fills the room around; an unusable hash shows nothing. */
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
