import { useEffect, useState } from 'react'

/** The address of what is only in memory, for as long as the view stands. */
export function useObjectUrl(content: Blob | null): string | null {
  const [url, setUrl] = useState<string | null>(null)
  useEffect(() => {
    if (!content) return
    const address = URL.createObjectURL(content)
    setUrl(address)
    return () => {
      URL.revokeObjectURL(address)
      setUrl(null)
    }
  }, [content])
  return url
}
