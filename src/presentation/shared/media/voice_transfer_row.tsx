import { percentOf } from '@/application/media/media_pipeline_reporter'
import { toFileSizeString } from '@/core/formats/format_size'
import { useTranslate } from '@/core/texts/translate'
import { type FileOnItsWay, MediaStageCaption, MediaTransferControl } from './media_transfer_overlay'
import { VoiceRow } from './voice_row'
import { VoiceWaveform } from './voice_waveform'

interface VoiceTransferRowProps {
  /**
   * The path that the player gets later. The waveform is generated from the path, and so looks the same in the player.
   */
  path: string
  file: FileOnItsWay
  onStart: () => void
  onCancel: () => void
}

/** A voice message that has not been uploaded or downloaded yet. */
export function VoiceTransferRow({ path, file, onStart, onCancel }: VoiceTransferRowProps) {
  const translate = useTranslate()
  const isMoving = file.status === 'moving'
  const percent = isMoving ? percentOf(file.phase) : null
  return (
    <VoiceRow
      button={<MediaTransferControl file={file} onStart={onStart} onCancel={onCancel} />}
      left={percent === null ? '' : translate.get('label.percent', { n: percent })}
      right={toFileSizeString(file.size, translate.language)}
      isActive
    >
      {isMoving ? <MediaStageCaption phase={{ stage: file.phase.stage }} /> : <VoiceWaveform seed={path} />}
    </VoiceRow>
  )
}
