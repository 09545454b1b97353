export interface OpenLinkOptions {
  /** Asked right before the launch: false when the link is no longer wanted. */
  canOpen?: () => boolean
}

export abstract class ExternalLinkService {
  /** Opens an address outside the application; answers whether it was opened and never throws. */
  abstract open(address: string, options?: OpenLinkOptions): Promise<boolean>
}
