// Exported by name from a file of its own, so that the build leaves out the other functions of the package.
export { argon2id } from 'hash-wasm'
