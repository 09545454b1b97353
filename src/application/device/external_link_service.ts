export interface OpenLinkOptions {
  /** Called right before the link is opened. Returns false if it is no longer wanted. */
  canOpen?: () => boolean
}

export abstract class ExternalLinkService {
  /** Opens an address outside of the application. Returns false if it certainly did not open, and never throws. */
  abstract open(address: string, options?: OpenLinkOptions): Promise<boolean>
}
