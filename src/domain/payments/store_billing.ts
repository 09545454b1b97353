/** The payment service of the store that this application was installed from. A browser has none. */
export interface StoreBilling {
  /** Whether the store is still there. */
  isInstalled(): Promise<boolean>
  /** Ends when the attempt has begun. `answer` hears whether it succeeded, and later perhaps that it ended. */
  connect(answer: (isConnected: boolean) => void): Promise<void>
  disconnect(): Promise<void>
}
