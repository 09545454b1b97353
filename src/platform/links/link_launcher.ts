/** Opens URLs that lead out of the application. */
export interface LinkLauncher {
  /** Opens a new window. Returns false if the browser blocks it, as it does some seconds after the last tap. */
  openWindow(address: string): boolean
  /**
   * Opens the URL in this window. A web page replaces the application, which restarts when the user comes back. For
   * other kinds of URLs the phone opens the matching program.
   */
  leaveTo(address: string): void
}

export const linkLauncher: LinkLauncher = {
  openWindow(address) {
    // With "noopener", `window.open` would always return null, even if the browser has opened the window.
    const opened = window.open(address, '_blank')
    if (opened) opened.opener = null
    return opened !== null
  },

  leaveTo(address) {
    location.assign(address)
  },
}
