/**
 * What services are told about this installation, for example at sign-in. The list of device sessions shows the
 * device's name and system.
 */
export interface ClientInstallation {
  /** A random UUID, stored so that it stays the same from sign-in to sign-in. */
  installationId: string
  clientApp: string
  platform: string
  deviceName: string
  osVersion: string
}

export abstract class ClientInstallationProvider {
  abstract load(): Promise<ClientInstallation>
}
