import { type MediaPipelineStage, percentOf } from '@/application/media/media_pipeline_reporter'
import type { MessageFileUpload } from './message_file_upload'

const interval = 400

/** Passes on so much of what work tells that a percentage moves and nothing else has to. */
export function phaseReporter(
  upload: Pick<MessageFileUpload, 'report'>,
  stage: MediaPipelineStage,
): (fraction?: number) => void {
  let reportedAt = Number.NEGATIVE_INFINITY
  let percent: number | null | undefined
  return (fraction) => {
    const phase = { stage, fraction }
    const now = performance.now()
    if (percentOf(phase) === percent || now - reportedAt < interval) return
    reportedAt = now
    percent = percentOf(phase)
    upload.report(phase)
  }
}
