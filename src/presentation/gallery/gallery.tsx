import { Box, Button, Typography } from '@mui/material'
import { useState } from 'react'
import type { Language } from '@/core/texts/language'
import { AppThemeProvider } from '@/core/theme/app_theme_provider'
import type { ThemeMode } from '@/core/theme/theme_mode'
import { mirrorHistory } from '@/platform/navigation/history_mirror'
import { AppNavigator } from '@/platform/navigation/navigator'
import { NavigatorView } from '@/platform/navigation/navigator_view'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { FloatingMessages } from '@/presentation/shared/feedback/floating_messages'
import { sampleServices } from '@/presentation/shared/testing/sample_services'
import type { GallerySection } from './section'

const sections = Object.entries(
  import.meta.glob<GallerySection>('./sections/*.tsx', { eager: true, import: 'section' }),
).map(([path, section]) => ({ ...section, name: path.replace(/^.*\/|\.tsx$/g, '') }))

const navigator = new AppNavigator()
mirrorHistory(navigator)
const address = new URLSearchParams(location.search)

/** Shows the examples of one section. The URL can set what is shown first: `?section=buttons&language=fa&mode=dark`. */
export function Gallery() {
  const [language, setLanguage] = useState<Language>(address.get('language') === 'en' ? 'en' : 'fa')
  const [mode, setMode] = useState<ThemeMode>(address.get('mode') === 'dark' ? 'dark' : 'light')
  const [name, setName] = useState(address.get('section') ?? sections[0]?.name)
  const section = sections.find((candidate) => candidate.name === name)

  const home = (
    <Box sx={{ height: '100%', overflow: 'auto' }}>
      <Box
        dir="ltr"
        sx={({ roles }) => ({ display: 'flex', gap: 1, p: 1, backgroundColor: roles.surfaceContainer })}
      >
        <select value={name} onChange={(event) => setName(event.target.value)} style={{ flex: 1 }}>
          {sections.map((each) => (
            <option key={each.name} value={each.name}>
              {each.title}
            </option>
          ))}
        </select>
        <Button onClick={() => setLanguage(language === 'fa' ? 'en' : 'fa')}>{language}</Button>
        <Button onClick={() => setMode(mode === 'dark' ? 'light' : 'dark')}>{mode}</Button>
      </Box>
      {Object.entries(section?.examples ?? {}).map(([title, Example]) => (
        <Box component="section" key={title} sx={{ p: 2 }}>
          <Typography variant="labelMedium" component="h2" sx={{ mb: 1, color: 'text.secondary' }} dir="ltr">
            {title}
          </Typography>
          <Example />
        </Box>
      ))}
    </Box>
  )
  return (
    <ServicesContext value={sampleServices}>
      <AppThemeProvider mode={mode} language={language}>
        <NavigatorView navigator={navigator} home={home} />
        <FloatingMessages />
      </AppThemeProvider>
    </ServicesContext>
  )
}
