import { dateTime, isTrue, list, object, orNull, text } from '@/core/json/json_reader'
import type { HelpHistory, HelpHistoryItem } from '@/domain/help/help_submission'

const readHelpHistoryItem = object<HelpHistoryItem>((field) => ({
  type: field('type', text),
  subject: field('subject', text, null),
  status: field('status', text),
  createdAt: field('createdAtUtc', dateTime),
}))

export const readHelpHistory = object<HelpHistory>((field) => ({
  items: field('items', list(readHelpHistoryItem)),
  hasMore: field('hasMore', isTrue),
}))

/** Where to upload the evidence for a report. Without an `uploadUrl`, the service already has the file. */
export interface EvidencePlace {
  readonly fileId: string
  readonly uploadUrl: string | null
}

export const readEvidencePlace = object<EvidencePlace>((field) => ({
  fileId: field('fileId', text),
  uploadUrl: field('uploadUrl', orNull(text), null),
}))
