/** What the security service is told at sign-in; the user sees it again in the list of device sessions. */
export interface ClientInstallation {
  /** A random UUID that stays the same for the life of the installation. */
  installationId: string
  clientApp: string
  platform: string
  deviceName: string
  osVersion: string
}

export abstract class ClientInstallationProvider {
  abstract load(): Promise<ClientInstallation>
}
