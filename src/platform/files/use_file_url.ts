import { useEffect, useState } from 'react'
import { useService } from '@/platform/service_locator/use_service'
import { FileUrls } from './file_urls'
import type { PrivatePath } from './private_files'

/**
 * Returns the URL of a private file for as long as the view is mounted; null without a path, and until the file is
 * open. An encrypted file needs its key.
 */
export function useFileUrl(path: PrivatePath | null, key: string | null = null): string | null {
  const urls = useService(FileUrls)
  const [last, setLast] = useState<{ path: PrivatePath; url: string }>()
  useEffect(() => {
    if (path === null) return
    let isShown = true
    urls.hold(path, key).then(
      (url) => isShown && setLast({ path, url }),
      // The file cannot be opened, for example because it has just been deleted. Nothing is shown for it.
      () => {},
    )
    return () => {
      isShown = false
      urls.release(path, key)
    }
  }, [urls, path, key])
  if (path === null) return null
  // A file that has just been encrypted is opened again with its key. Until then its old URL is shown.
  return urls.get(path, key) ?? (last?.path === path ? last.url : null)
}
