/** What `draw_first_screen.tsx` has drawn when the application was built; none in development. */
export const firstScreenDrawing = ''
