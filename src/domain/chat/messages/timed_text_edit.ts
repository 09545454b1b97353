import { FormatException } from '@/core/exceptions/format_exception'
import { decodeBase64 } from '@/core/json/base64'
import { type JsonReader, type JsonRecord, orNull, parseJson, record } from '@/core/json/json_reader'
import { readPayload } from './payload_message'

/** A new text for a timed message, encrypted under the same key versions and with the same lifetime. */
export interface TimedTextEdit {
  readonly ttlSeconds: number
  readonly senderKeyVersion: number
  readonly targetKeyVersion: number
  readonly content: string
  readonly encryptedMessageKey: string
}

/**
 * Returns null if the text is not such an edit. Checks only the format of the encrypted texts, without decrypting them.
 */
export function readTimedTextEdit(edit: string): TimedTextEdit | null {
  return parseJson(edit, orNull(timedTextEdit))
}

/**
 * Returns the stored payload with the text of the edit; null if the edit cannot be applied to it. All other fields stay
 * as they are, and text and key keep their field names.
 */
export function mergeTimedText(stored: string, ttlSeconds: number | null, edit: string): string | null {
  const changed = readTimedTextEdit(edit)
  const json = parseJson(stored, orNull(record))
  if (!changed || !json) return null
  const payload = readPayload(json)
  const fits =
    payload.encryptionType === 'e2ee' &&
    payload.content !== '' &&
    Boolean(payload.encryptedMessageKey) &&
    payload.ttlSeconds === ttlSeconds &&
    changed.ttlSeconds === ttlSeconds &&
    changed.senderKeyVersion === payload.senderKeyVersion &&
    changed.targetKeyVersion === payload.targetKeyVersion
  if (!fits) return null
  const { content, encryptedMessageKey } = changed
  return JSON.stringify({
    ...json,
    ...replaced(json, ['content', 'value'], content),
    ...replaced(json, ['encryptedMessageKey', 'encrypted_message_key', 'messageKey'], encryptedMessageKey),
  })
}

function replaced(json: JsonRecord, names: readonly string[], value: string): JsonRecord {
  return Object.fromEntries(names.filter((name) => name in json).map((name) => [name, value]))
}

const timedTextEdit: JsonReader<TimedTextEdit> = (value) => {
  const json = record(value, 'edit')
  const ttlSeconds = positive(json, 'ttlSeconds')
  if (json.encryptionType !== 'e2ee' || (json.ttl_seconds ?? ttlSeconds) !== ttlSeconds) {
    throw new FormatException('Not a timed text edit')
  }
  return {
    ttlSeconds,
    senderKeyVersion: positive(json, 'senderKeyVersion'),
    targetKeyVersion: positive(json, 'targetKeyVersion'),
    content: sealedText(json, 'content'),
    encryptedMessageKey: sealedText(json, 'encryptedMessageKey'),
  }
}

function positive(json: JsonRecord, name: string): number {
  const value = json[name]
  if (typeof value === 'number' && Number.isSafeInteger(value) && value > 0) return value
  throw new FormatException(`${name} doesn't contain a positive number`)
}

/** Reads an encrypted text: a nonce, an authentication tag and at least one encrypted byte. */
function sealedText(json: JsonRecord, name: string): string {
  const value = json[name]
  const lengths = typeof value === 'string' ? value.split(':').map((part) => decodeBase64(part).length) : []
  const [nonce, tag, text = 0, ...rest] = lengths
  if (typeof value === 'string' && nonce === 12 && tag === 16 && text > 0 && rest.length === 0) return value
  throw new FormatException(`${name} doesn't contain a sealed text`)
}
