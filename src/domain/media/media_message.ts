import {
  boolean,
  integer,
  type JsonField,
  type JsonReader,
  number,
  object,
  orNull,
  parseJson,
  text,
} from '@/core/json/json_reader'

/** Describes the file of a private message. Receivers get this description as the message's content. */
interface FileMessage {
  /** The file's name on every device. It comes from the sender, so only `userFilePath` may turn it into a path. */
  readonly originalUniqueName: string
  readonly displayName: string
  /** Empty until the file service has an id for the file. */
  readonly fileId: string
  readonly uploadSessionId: string | null
  /** The size of the stored file in bytes: after encryption, if it is encrypted. 0 until the file is ready. */
  readonly size: number
  readonly mimeType: string
  /** Decrypts the file; null if it is not encrypted, or not yet. */
  readonly fileKey: string | null
}

export interface ImageMessage extends FileMessage {
  readonly type: 'image'
  readonly blurHash: string
  readonly width: number
  readonly height: number
  readonly caption: string | null
}

export interface VideoMessage extends FileMessage {
  readonly type: 'video'
  readonly blurHash: string
  readonly width: number
  readonly height: number
  /** In seconds. */
  readonly duration: number
  readonly caption: string | null
  readonly thumbnailOriginalUniqueName: string | null
  readonly thumbnailFileId: string | null
  readonly thumbnailUploadSessionId: string | null
  readonly thumbnailSize: number
  readonly thumbnailMimeType: string
  readonly thumbnailFileKey: string | null
  readonly trimStartMs: number | null
  readonly trimEndMs: number | null
  readonly thumbnailIsPublic: boolean
}

export interface VoiceMessage extends FileMessage {
  readonly type: 'voice'
  /** In seconds. */
  readonly duration: number
}

export type MediaMessage = ImageMessage | VideoMessage | VoiceMessage
export type MediaMessageType = MediaMessage['type']
export const mediaMessageTypes = ['image', 'video', 'voice'] as const satisfies MediaMessageType[]

/** Returns null if the content does not describe a file of this type. */
export function parseMediaMessage<T extends string>(
  content: string,
  type: T,
): Extract<MediaMessage, { type: T }> | null
export function parseMediaMessage(content: string, type: string): MediaMessage | null {
  return isMediaMessageType(type) ? parseJson(content, orNull(readers[type])) : null
}

export function isMediaMessageType(type: string): type is MediaMessageType {
  return Object.hasOwn(readers, type)
}

/** Returns the content of the message. Fields that are null are left out. */
export function writeMediaMessage({ type, ...message }: MediaMessage): string {
  return JSON.stringify(message, (_, value) => value ?? undefined)
}

/** Resets the details of earlier uploads, because the video file has been replaced. The local thumbnail stays. */
export function withNewBytes(message: VideoMessage): VideoMessage {
  return {
    ...message,
    fileId: '',
    uploadSessionId: null,
    size: 0,
    fileKey: null,
    thumbnailFileId: null,
    thumbnailUploadSessionId: null,
    thumbnailIsPublic: false,
  }
}

/** Returns how long the selected part of the video plays, in seconds. */
export function selectedDuration({ trimStartMs, trimEndMs, duration }: VideoMessage): number {
  const start = trimStartMs ?? 0
  return trimEndMs !== null && trimEndMs > start ? (trimEndMs - start) / 1000 : duration
}

const readers: Readonly<Record<MediaMessageType, JsonReader<MediaMessage>>> = {
  image: object<ImageMessage>((field) => ({
    type: 'image',
    ...readNames(field),
    fileId: field('fileId', text),
    uploadSessionId: field('uploadSessionId', text, null),
    size: field('size', integer),
    mimeType: field('mimeType', text),
    fileKey: field('fileKey', text, null),
    blurHash: field('blurHash', text),
    width: field('width', number, 0),
    height: field('height', number, 0),
    caption: field('caption', text, null),
  })),

  video: object<VideoMessage>((field) => ({
    type: 'video',
    ...readNames(field),
    fileId: field('fileId', text, ''),
    uploadSessionId: field('uploadSessionId', text, null),
    size: field('size', integer, 0),
    mimeType: field('mimeType', text, 'video/mp4'),
    fileKey: field('fileKey', text, null),
    blurHash: field('blurHash', text, ''),
    width: field('width', number, 0),
    height: field('height', number, 0),
    duration: field('duration', integer, 0),
    caption: field('caption', text, null),
    thumbnailOriginalUniqueName: field('thumbnailOriginalUniqueName', text, null),
    thumbnailFileId: field('thumbnailFileId', text, null),
    thumbnailUploadSessionId: field('thumbnailUploadSessionId', text, null),
    thumbnailSize: field('thumbnailSize', integer, 0),
    thumbnailMimeType: field('thumbnailMimeType', text, 'image/jpeg'),
    thumbnailFileKey: field('thumbnailFileKey', text, null),
    trimStartMs: field('trimStartMs', integer, null),
    trimEndMs: field('trimEndMs', integer, null),
    thumbnailIsPublic: field('thumbnailIsPublic', boolean, false),
  })),

  voice: object<VoiceMessage>((field) => ({
    type: 'voice',
    originalUniqueName: field('originalUniqueName', text),
    displayName: field('displayName', text),
    fileId: field('fileId', text),
    uploadSessionId: field('uploadSessionId', text, null),
    size: field('size', integer),
    mimeType: field('mimeType', text),
    fileKey: field('fileKey', text, null),
    // Senders write whole seconds, so a very short voice message can have 0.
    duration: Math.max(1, field('duration', integer)),
  })),
}

/** In older messages, the file name of a picture or video is in another field. */
function readNames(field: JsonField) {
  return {
    originalUniqueName: field('originalUniqueName', text, null) ?? field('tempUniqueName', text),
    displayName: field('displayName', text),
  }
}
