import LocalFireDepartmentRounded from '@mui/icons-material/LocalFireDepartmentRounded'
import { useMemo } from 'react'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { useTranslate } from '@/core/texts/translate'
import { useService } from '@/platform/service_locator/use_service'
import { describeLifetime } from './describe_lifetime'

interface VisualTtlIndicatorProps {
  ttlSeconds: number
  /** Null until the message has been seen, because its lifetime begins only then. */
  expiresAt: number | null
}

/** How long a timed message lives, with a flame that burns down once the time has begun. */
export function VisualTtlIndicator({ ttlSeconds, expiresAt }: VisualTtlIndicatorProps) {
  const { language } = useTranslate()
  const time = useService(SecureTimeService)
  const style = useMemo(() => {
    if (!expiresAt) return undefined
    const gone = ttlSeconds - (expiresAt - time.now()) / 1000
    return { animation: `burn ${ttlSeconds}s steps(14, end) ${-Math.max(0, gone)}s both` }
  }, [ttlSeconds, expiresAt, time])
  return (
    <span className="lifetime">
      <span className="flame">
        <LocalFireDepartmentRounded />
        <LocalFireDepartmentRounded style={style} />
      </span>
      <bdi>{describeLifetime(ttlSeconds, language)}</bdi>
    </span>
  )
}
