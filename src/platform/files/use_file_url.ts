import { useEffect, useState } from 'react'
import { useService } from '@/platform/service_locator/use_service'
import { FileUrls } from './file_urls'
import type { PrivatePath } from './private_files'

/**
 * The address of a private file for as long as the view stands; null without a file, and until it is open. A sealed one
 * needs its key.
 */
export function useFileUrl(path: PrivatePath | null, key: string | null = null): string | null {
  const urls = useService(FileUrls)
  const [last, setLast] = useState<{ path: PrivatePath; url: string }>()
  useEffect(() => {
    if (path === null) return
    let isShown = true
    urls.hold(path, key).then(
      (url) => isShown && setLast({ path, url }),
      // It has gone meanwhile: nothing is shown for it.
      () => {},
    )
    return () => {
      isShown = false
      urls.release(path, key)
    }
  }, [urls, path, key])
  if (path === null) return null
  // A file that has just been sealed is shown as before until it is open again.
  return urls.get(path, key) ?? (last?.path === path ? last.url : null)
}
