import CheckCircleRounded from '@mui/icons-material/CheckCircleRounded'
import { Box, ButtonBase, Typography } from '@mui/material'
import type { Language } from '@/core/texts/language'
import type { TextKey } from '@/core/texts/text_table'
import { Translate, useTranslate } from '@/core/texts/translate'
import { useClose } from '@/platform/navigation/navigator_view'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'

export const languageNames: Readonly<Record<Language, TextKey>> = {
  fa: 'language.persian',
  en: 'language.english',
}

/** Closes with the language that the user chooses. */
export function LanguageSelectionSheet({ current }: { current: Language }) {
  const translate = useTranslate()
  const close = useClose<Language>()
  return (
    <>
      <SheetHandle />
      <Box sx={{ padding: '0 16px calc(16px + env(safe-area-inset-bottom))' }}>
        <Typography variant="titleMedium" component="h2" sx={{ marginBottom: '12px', fontWeight: 700 }}>
          {translate.get('label.select_language')}
        </Typography>
        {Translate.languages().map((language) => (
          <ButtonBase
            key={language}
            aria-current={language === current}
            onClick={() => close(language)}
            sx={({ roles }) => ({
              display: 'flex',
              justifyContent: 'space-between',
              width: '100%',
              minHeight: 56,
              borderRadius: '12px',
              color: language === current ? roles.primary : roles.onSurface,
            })}
          >
            <Typography
              variant="bodyLarge"
              component="span"
              lang={language}
              sx={{ color: 'inherit', fontWeight: language === current ? 600 : 400 }}
            >
              {translate.get(languageNames[language])}
            </Typography>
            {language === current && <CheckCircleRounded />}
          </ButtonBase>
        ))}
      </Box>
    </>
  )
}
