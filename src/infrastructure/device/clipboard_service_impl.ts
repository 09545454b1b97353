import { ClipboardService } from '@/application/device/clipboard_service'

/** The browser allows it only in the tap that asks for it. */
export class ClipboardServiceImpl extends ClipboardService {
  copyToClipboard(text: string): Promise<void> {
    return navigator.clipboard.writeText(text)
  }
}
