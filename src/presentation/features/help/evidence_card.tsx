import AttachFileRounded from '@mui/icons-material/AttachFileRounded'
import { Alert, Box, Card, Checkbox, FormControlLabel, Typography } from '@mui/material'
import { NEVER } from 'rxjs'
import { useTranslate } from '@/core/texts/translate'
import { useLatest } from '@/platform/streams/use_latest'
import type { ReportedMessage, ReportTarget } from '@/presentation/shared/help/report_target'
import { WrittenText } from '@/presentation/shared/layout/written_text'

/** Returns whether the reported message still exists unchanged; always true for reports about something else. */
export function useIsEvidenceThere(target: ReportTarget): boolean {
  const message = target.type === 'Message' ? target : null
  return useLatest(message?.changes ?? NEVER, () => !message || message.read() !== null)
}

interface EvidenceCardProps {
  message: ReportedMessage
  isThere: boolean
  /** Whether the message can no longer be reported, for example because it was deleted or changed. */
  isUnavailable: boolean
  hasConsent: boolean
  /** Absent while the consent cannot be changed. */
  onConsentChanged: ((hasConsent: boolean) => void) | undefined
}

/** Shows what the operators will see of a reported message, and asks the user to agree. */
export function EvidenceCard({
  message,
  isThere,
  isUnavailable,
  hasConsent,
  onConsentChanged,
}: EvidenceCardProps) {
  const translate = useTranslate()
  const { messageType } = message
  const gone = <Alert severity="warning">{translate.get('help.evidenceUnavailable')}</Alert>
  if (!isThere) return gone
  return (
    <Card sx={{ margin: 0, padding: '16px', display: 'grid', gap: '12px' }}>
      <Box sx={({ roles }) => ({ ...quoteStyle, borderColor: roles.primary })}>
        {messageType === 'Text' ? (
          <WrittenText variant="bodyMedium" sx={textStyle}>
            {message.read()}
          </WrittenText>
        ) : (
          <Typography variant="bodyMedium" sx={{ display: 'flex', alignItems: 'center', gap: '8px' }}>
            <AttachFileRounded fontSize="small" />
            {translate.get(`help.value.${messageType}`)}
          </Typography>
        )}
      </Box>
      {isUnavailable && gone}
      <Typography variant="bodySmall">{translate.get('help.disclosure')}</Typography>
      {message.isTimed && (
        <Typography variant="bodySmall">{translate.get('help.timedDisclosure')}</Typography>
      )}
      <FormControlLabel
        control={<Checkbox checked={hasConsent} onChange={(_, isChecked) => onConsentChanged?.(isChecked)} />}
        disabled={!onConsentChanged}
        label={translate.get('help.shareEvidence')}
      />
    </Card>
  )
}

const quoteStyle = {
  maxHeight: 200,
  overflowY: 'auto',
  paddingInlineStart: '12px',
  borderInlineStart: '3px solid',
}
const textStyle = { whiteSpace: 'pre-wrap', overflowWrap: 'anywhere' }
