import '@/platform/async_context/install'
import { createRoot } from 'react-dom/client'
import { Translate } from '@/core/texts/translate'

const root = document.getElementById('root')
if (root) createRoot(root).render(new Translate('fa').get('startup.retry'))
