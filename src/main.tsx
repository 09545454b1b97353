import '@/platform/async_context/install'
import { createRoot } from 'react-dom/client'
import { Translate } from '@/core/texts/translate'
import { ApplicationUpdate } from '@/platform/offline/application_update'

const root = document.getElementById('root')
if (root) createRoot(root).render(new Translate('fa').get('startup.retry'))

// In development the files change under the browser's hands.
if (import.meta.env.PROD) void new ApplicationUpdate().start()
