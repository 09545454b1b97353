/** What `drawFirstScreen` has drawn when the application was built; none in development. */
export const firstScreenDrawing = ''
