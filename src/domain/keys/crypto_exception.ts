/** Encrypted data could not be opened. The texts are fixed, so that no key or content gets into an error report. */
export abstract class CryptoException extends Error {
  /** The literal class name: a minifier shortens the real one. */
  abstract override readonly name: string
}

/** The key is not the one that sealed the data, or the data was altered. */
export class CryptoKeyMismatchException extends CryptoException {
  override readonly name = 'CryptoKeyMismatchException'

  constructor() {
    super('cryptoKey_mismatch_exception')
  }
}

/** Not sealed data or a key at all: a wrong length, number of parts or encoding. */
export class CryptoCorruptedException extends CryptoException {
  override readonly name = 'CryptoCorruptedException'

  constructor() {
    super('crypto_corrupted_exception')
  }
}
