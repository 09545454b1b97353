export const frame = 1024 * 1024
export const frames = 50
