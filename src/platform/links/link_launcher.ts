/** The ways in which a browser follows an address that leads out of the application. */
export interface LinkLauncher {
  /** In a new window; false when the browser refuses one, as it does some seconds after the last tap. */
  openWindow(address: string): boolean
  /**
   * In this window. A web page takes the application's place, which starts anew on the way back; for any other
   * address the phone opens the program that knows it.
   */
  leaveTo(address: string): void
}

export const linkLauncher: LinkLauncher = {
  openWindow(address) {
    // With "noopener" the answer would always be null.
    const opened = window.open(address, '_blank')
    if (opened) opened.opener = null
    return opened !== null
  },

  leaveTo(address) {
    location.assign(address)
  },
}
