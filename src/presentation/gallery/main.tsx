// Examples of views, for development: `npm start`, then /gallery.html. Not in the production build.
import '@/platform/async_context/install'
import { createRoot } from 'react-dom/client'
import { Gallery } from './gallery'

const root = document.getElementById('root')
if (root) createRoot(root).render(<Gallery />)
