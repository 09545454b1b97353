// Named here, so that the build leaves out the package's other functions.
export { argon2id } from 'hash-wasm'
