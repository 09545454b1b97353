/** Thrown if data cannot be decrypted. Has fixed messages, so that no key or content gets into an error report. */
export abstract class CryptoException extends Error {
  /** A literal, because a minifier shortens the real class name. */
  abstract override readonly name: string
}

/** The data was encrypted with another key, or has been altered. */
export class CryptoKeyMismatchException extends CryptoException {
  override readonly name = 'CryptoKeyMismatchException'

  constructor() {
    super('cryptoKey_mismatch_exception')
  }
}

/** The input is damaged: it is not in the format of encrypted data or of a key, for example. */
export class CryptoCorruptedException extends CryptoException {
  override readonly name = 'CryptoCorruptedException'

  constructor() {
    super('crypto_corrupted_exception')
  }
}
