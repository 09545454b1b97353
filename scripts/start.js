// Starts the application with its local services, and opens it in a browser if there is a screen.
const hasScreen = process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY
if (hasScreen && !process.env.CI) process.argv.push('--open')
await import('../node_modules/vite/bin/vite.js')
