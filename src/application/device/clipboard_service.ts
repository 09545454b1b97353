export abstract class ClipboardService {
  /** Resolves once the system clipboard holds the text. */
  abstract copyToClipboard(text: string): Promise<void>
}
