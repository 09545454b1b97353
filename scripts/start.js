// The application with its local services, in a browser where there is a screen to show one.
const hasScreen = process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY
if (hasScreen && !process.env.CI) process.argv.push('--open')
await import('../node_modules/vite/bin/vite.js')
