/** What the application uses of the decoder, which brings no types of its own. */
declare module 'libheif-js/libheif-wasm/libheif-bundle.mjs' {
  interface HeifImage {
    get_width(): number
    get_height(): number
    /** Answers null when it fails. */
    display(target: ImageData, done: (drawn: ImageData | null) => void): void
    free(): void
  }
  export default function createLibheif(): {
    HeifDecoder: new () => { decode(file: Uint8Array): HeifImage[] }
  }
}
