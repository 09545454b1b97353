import { encode } from 'blurhash'
import { loadSharp } from '../frame/load_sharp.ts'
import type { Attachment } from '../services/fitness/attachments.ts'
import { drawFigure } from './figure.ts'
import { startingMovements } from './starting_movements.ts'

// The movements that are there from the start have drawn pictures. A picture is made when somebody first asks for
// its file: seventy at once would keep everybody waiting who starts the services.

const drawn = '00000001-0000-4000-8000-'

const movements = startingMovements.flatMap((category) => category.movements)
const hueOf = (index: number) => (index * 47) % 360

export const pictureOf = (name: string): Omit<Attachment, 'id'> => {
  const index = movements.findIndex(([known]) => known === name)
  return {
    fileId: drawn + String(index).padStart(12, '0'),
    fileType: 1,
    fileName: `movement-${index}.jpg`,
    mimeType: 'image/jpeg',
    isPrimary: true,
    displayName: name,
    thumbnailFileId: null,
    thumbnailFileName: null,
    thumbnailSize: null,
    blurHash: blurHashOf(hueOf(index)),
    width: 960,
    height: 720,
  }
}

/** The picture with this name; nothing when it is the name of an uploaded file. */
export async function drawPicture(fileId: string) {
  const index = fileId.startsWith(drawn) ? Number(fileId.slice(drawn.length)) : -1
  const movement = movements[index]
  if (!movement) return undefined
  const [name, pose, tool] = movement
  const svg = drawFigure({ pose, tool, hue: hueOf(index) })
  const content = await loadSharp()(Buffer.from(svg)).jpeg({ quality: 80 }).toBuffer()
  return { content, fileName: pictureOf(name).fileName, mimeType: 'image/jpeg' }
}

/** A dark figure before a light wall, as if seen through frosted glass. */
function blurHashOf(hue: number): string {
  const wall = [0, 120, 240].map((shift) => 200 + 40 * Math.cos(((hue - shift) * Math.PI) / 180))
  const pixels = Array.from({ length: 8 * 6 }, (_, at) => {
    const isFigure = at % 8 > 2 && at % 8 < 5 && at > 8
    return [...(isFigure ? [70, 70, 90] : wall), 255]
  })
  return encode(new Uint8ClampedArray(pixels.flat()), 8, 6, 4, 3)
}
