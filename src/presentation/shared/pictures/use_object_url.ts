import { useEffect, useState } from 'react'
import { addressToShow } from '@/platform/files/address_to_show'

/** The address of what is only in memory, for as long as the view stands. */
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
