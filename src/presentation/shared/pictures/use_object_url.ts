import { useEffect, useState } from 'react'
import { addressToShow } from '@/platform/files/address_to_show'

/**
 * Returns a URL for content that is only in memory. It is revoked when the content changes or the view is unmounted.
 */
export function useObjectUrl(content: Blob | null): string | null {
  const [url, setUrl] = useState<string | null>(null)
  useEffect(() => {
    if (!content) return
    const address = addressToShow(content)
    setUrl(address)
    return () => {
      URL.revokeObjectURL(address)
      setUrl(null)
    }
  }, [content])
  return url
}
