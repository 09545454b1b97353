/** The payment service of the app store from which the application was installed. There is none in a browser. */
export interface StoreBilling {
  /** Whether the app store itself is still installed on the device. */
  isInstalled(): Promise<boolean>
  /**
   * Resolves once connecting has begun. `answer` is called with the result, and perhaps again when the connection ends.
   */
  connect(answer: (isConnected: boolean) => void): Promise<void>
  disconnect(): Promise<void>
}
