/** Types for the part of the decoder that the application uses. The package has none. */
declare module 'libheif-js/libheif-wasm/libheif-bundle.mjs' {
  interface HeifImage {
    get_width(): number
    get_height(): number
    /** Calls `done` with null if it fails. */
    display(target: ImageData, done: (drawn: ImageData | null) => void): void
    free(): void
  }
  export default function createLibheif(): {
    HeifDecoder: new () => { decode(file: Uint8Array): HeifImage[] }
  }
}
