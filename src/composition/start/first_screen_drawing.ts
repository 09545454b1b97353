/** The HTML that `draw_first_screen.tsx` has rendered. The build puts it here; in development it is empty. */
export const firstScreenDrawing = ''
