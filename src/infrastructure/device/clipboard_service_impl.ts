import { ClipboardService } from '@/application/device/clipboard_service'

/** Browsers only allow copying while they handle a tap of the user. */
export class ClipboardServiceImpl extends ClipboardService {
  copyToClipboard(text: string): Promise<void> {
    return navigator.clipboard.writeText(text)
  }
}
