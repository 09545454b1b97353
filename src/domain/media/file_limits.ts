/** In bytes; the file service takes no more. */
export const largestUpload = 100 * 1024 * 1024
