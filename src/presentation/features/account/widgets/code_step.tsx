import EditRounded from '@mui/icons-material/EditRounded'
import RefreshRounded from '@mui/icons-material/RefreshRounded'
import SmsOutlined from '@mui/icons-material/SmsOutlined'
import { Box, Button } from '@mui/material'
import { useState } from 'react'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { useTranslate } from '@/core/texts/translate'
import type { PhoneNumber } from '@/domain/account/phone_number'
import { useService } from '@/platform/service_locator/use_service'
import { BusyIcon } from '@/presentation/shared/feedback/busy_icon'
import { CountDownTimer } from '@/presentation/shared/feedback/count_down_timer'
import { CodeField } from '@/presentation/shared/forms/code_field'
import { StepContent } from '@/presentation/shared/layout/step_content'

interface CodeStepProps {
  phoneNumber: PhoneNumber
  code: string
  onCodeChanged: (code: string) => void
  onCodeCompleted: (code: string) => void
  /**
   * Until when the code can be entered; null if there is no valid code. Before that time, no new one can be requested.
   */
  expiresAt: Date | null
  isRequesting: boolean
  isBusy: boolean
  onResend: () => void
  onChangeNumber: () => void
}

/** Asks for the code that was sent to a phone. */
export function CodeStep({
  phoneNumber,
  code,
  onCodeChanged,
  onCodeCompleted,
  expiresAt,
  isRequesting,
  isBusy,
  onResend,
  onChangeNumber,
}: CodeStepProps) {
  const translate = useTranslate()
  const time = useService(SecureTimeService)
  const [expired, setExpired] = useState<Date | null>(null)
  const isFresh = expiresAt !== null && expiresAt !== expired && expiresAt.getTime() > time.now()
  return (
    <StepContent
      icon={SmsOutlined}
      title={translate.get('label.enter_verification_code')}
      description={
        <>
          {translate.get('label.code_sent_to')}
          <Box dir="ltr" sx={({ roles }) => ({ marginTop: '4px', color: roles.onSurface, fontWeight: 600 })}>
            {phoneNumber.fullNumber}
          </Box>
        </>
      }
    >
      <CodeField
        autoFocus
        value={code}
        onChanged={onCodeChanged}
        onCompleted={onCodeCompleted}
        enabled={isFresh && !isBusy}
      />
      <Box sx={{ minHeight: 40 }}>
        {isFresh && (
          <CountDownTimer
            key={expiresAt.getTime()}
            endsAt={expiresAt}
            onFinished={() => setExpired(expiresAt)}
          />
        )}
      </Box>
      <Button
        variant="outlined"
        disabled={isFresh || isRequesting}
        startIcon={<BusyIcon icon={RefreshRounded} isBusy={isRequesting} size={16} />}
        onClick={onResend}
      >
        {translate.get('label.resend_code')}
      </Button>
      <Button disabled={isBusy} startIcon={<EditRounded />} onClick={onChangeNumber}>
        {translate.get('label.change_phone_number')}
      </Button>
    </StepContent>
  )
}
