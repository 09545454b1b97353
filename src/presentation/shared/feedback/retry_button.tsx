import { Button, type ButtonProps } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { useRetryOnline } from './use_retry_online'

interface RetryButtonProps extends Omit<ButtonProps, 'onClick' | 'children'> {
  onRetry: () => unknown
}

/** For content that could not be loaded. Also tries again once the network is back; see `useRetryOnline`. */
export function RetryButton({ onRetry, ...style }: RetryButtonProps) {
  const translate = useTranslate()
  useRetryOnline(onRetry)
  return (
    <Button {...style} onClick={() => void onRetry()}>
      {translate.get('label.try_again')}
    </Button>
  )
}
