import { useEffect, useState } from 'react'
import { useService } from '@/platform/service_locator/use_service'
import { FileUrls } from './file_urls'
import type { PrivatePath } from './private_files'

/** The address of a private file for as long as the view stands; null without a file, and until it is open. */
export function useFileUrl(path: PrivatePath | null): string | null {
  const urls = useService(FileUrls)
  const [, setOpened] = useState<PrivatePath>()
  useEffect(() => {
    if (path === null) return
    let isShown = true
    urls.hold(path).then(
      () => isShown && setOpened(path),
      // It has gone meanwhile: nothing is shown for it.
      () => {},
    )
    return () => {
      isShown = false
      urls.release(path)
    }
  }, [urls, path])
  return path && urls.get(path)
}
