import { readFileSync } from 'node:fs'
import { encode } from 'blurhash'
import { loadSharp } from '../frame/load_sharp.ts'
import type { Attachment } from '../services/fitness/attachments.ts'
import { drawFigure } from './figure.ts'
import { startingMovements } from './starting_movements.ts'

// The movements that exist from the start have drawn pictures, and two of them have videos as well. A file is created
// when it is first requested, because creating all of them at once would delay the start of the services.

const drawn = '00000001-0000-4000-8000-'

const movements = startingMovements.flatMap((category) => category.movements)
const hueOf = (index: number) => (index * 47) % 360

const videos = new Map([
  ['ددلیفت', 'deadlift.mp4'],
  ['جلوبازو دمبل', 'curl.mp4'],
])
/** The difference between the number of a movement's picture and that of its video. */
const videoIds = 1000

type Unattached = Omit<Attachment, 'id'>

const idOf = (index: number) => drawn + String(index).padStart(12, '0')

/** The picture of a movement, and its video if it has one. */
export function attachmentsOf(name: string): Unattached[] {
  const index = movements.findIndex(([known]) => known === name)
  const picture = pictureOf(name, index)
  const fileName = videos.get(name)
  if (fileName === undefined) return [picture]
  const video: Unattached = {
    ...picture,
    fileId: idOf(index + videoIds),
    fileType: 3,
    fileName,
    mimeType: 'video/mp4',
    isPrimary: false,
    thumbnailFileId: picture.fileId,
    thumbnailFileName: picture.fileName,
    width: 640,
    height: 480,
  }
  return [picture, video]
}

function pictureOf(name: string, index: number): Unattached {
  return {
    fileId: idOf(index),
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

/** Returns the picture or video with this id; undefined for other ids, such as those of uploaded files. */
export async function drawFile(fileId: string) {
  const number = fileId.startsWith(drawn) ? Number(fileId.slice(drawn.length)) : -1
  const isVideo = number >= videoIds
  const index = isVideo ? number - videoIds : number
  const movement = movements[index]
  if (!movement) return undefined
  const [name, pose, tool] = movement
  if (isVideo) {
    const fileName = videos.get(name) ?? ''
    const content = readFileSync(new URL(`videos/${fileName}`, import.meta.url))
    return { content, fileName, mimeType: 'video/mp4' }
  }
  const svg = drawFigure({ pose, tool, hue: hueOf(index) })
  const content = await loadSharp()(Buffer.from(svg)).jpeg({ quality: 80 }).toBuffer()
  return { content, fileName: pictureOf(name, index).fileName, mimeType: 'image/jpeg' }
}

/** A blurred preview of the picture: a dark figure in front of a light wall. */
function blurHashOf(hue: number): string {
  const wall = [0, 120, 240].map((shift) => 200 + 40 * Math.cos(((hue - shift) * Math.PI) / 180))
  const pixels = Array.from({ length: 8 * 6 }, (_, at) => {
    const isFigure = at % 8 > 2 && at % 8 < 5 && at > 8
    return [...(isFigure ? [70, 70, 90] : wall), 255]
  })
  return encode(new Uint8ClampedArray(pixels.flat()), 8, 6, 4, 3)
}
