interface Size {
  readonly width: number
  readonly height: number
}

export interface PictureFrame extends Size {
  /** `scale-down`: the frame is larger than the picture, which would otherwise be too small to see or touch. */
  readonly fit: 'cover' | 'scale-down'
}

const shortestSide = 120
const sizeOfUnknown = 200

/** Returns the size in which a picture is shown, for example in a message. Sides of 0 are unknown. */
export function frameOf({ width, height }: Size, room: Size): PictureFrame {
  if (!(width > 0 && height > 0)) {
    const [side, other] = [Math.min(sizeOfUnknown, room.width), Math.min(sizeOfUnknown, room.height)]
    return { width: side, height: other, fit: 'cover' }
  }
  const scale = Math.min(1, room.width / width, room.height / height)
  const natural = { width: width * scale, height: height * scale }
  const frame = {
    width: Math.min(room.width, Math.max(shortestSide, natural.width)),
    height: Math.min(room.height, Math.max(shortestSide, natural.height)),
  }
  const isPadded = frame.width > natural.width + 0.5 || frame.height > natural.height + 0.5
  return { ...frame, fit: isPadded ? 'scale-down' : 'cover' }
}
