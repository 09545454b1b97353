import { ClipboardService } from '@/application/device/clipboard_service'

/** Some browsers only allow copying shortly after a tap of the user. */
export class ClipboardServiceImpl extends ClipboardService {
  copyToClipboard(text: string): Promise<void> {
    return navigator.clipboard.writeText(text)
  }
}
