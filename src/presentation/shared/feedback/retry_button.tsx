import { Button, type ButtonProps } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { useRetryOnline } from './use_retry_online'

interface RetryButtonProps extends Omit<ButtonProps, 'onClick' | 'children'> {
  onRetry: () => unknown
}

/** For what could not be loaded; see `useRetryOnline`. */
export function RetryButton({ onRetry, ...style }: RetryButtonProps) {
  const translate = useTranslate()
  useRetryOnline(onRetry)
  return (
    <Button {...style} onClick={() => void onRetry()}>
      {translate.get('label.try_again')}
    </Button>
  )
}
