import './fonts.css'
import './color_schemes.css'
import './base.css'
import './shimmer.css'
import { CacheProvider } from '@emotion/react'
import { type Theme, ThemeProvider } from '@mui/material/styles'

import { type ReactNode, useLayoutEffect, useMemo } from 'react'
import type { Language } from '../texts/language'
import { Translate, TranslateContext, useTranslate } from '../texts/translate'
import { buildTheme } from './app_theme'
import { styleSheets } from './style_sheets'
import { type Direction, directionIn } from './text_direction'
import { applyThemeMode, type ThemeMode } from './theme_mode'

const themes = new Map<string, Theme>()

function themeOf(language: Language, direction: Direction): Theme {
  const key = `${language} ${direction}`
  const theme = themes.get(key) ?? buildTheme(language, direction)
  themes.set(key, theme)
  return theme
}

/** Provides the theme, the texts and the direction for the views inside, and applies the brightness. */
export function AppThemeProvider({
  mode,
  language,
  children,
}: {
  /** If it is missing, the brightness stays as it is. */
  mode?: ThemeMode
  language: Language
  children: ReactNode
}) {
  const translate = useMemo(() => new Translate(language), [language])
  useLayoutEffect(() => {
    document.documentElement.lang = language
    document.documentElement.dir = directionIn(language)
    document.title = translate.get('brand.name')
  }, [language, translate])
  useLayoutEffect(() => {
    if (mode) applyThemeMode(mode)
  }, [mode])
  return (
    <TranslateContext value={translate}>
      <Directed direction={directionIn(language)}>{children}</Directed>
    </TranslateContext>
  )
}

/**
 * Lays out its children from left to right in every language, for chat bubbles, players and phone numbers, for example.
 * Texts that are marked `dir="auto"` still run in their own direction.
 */
export function LeftToRight({ children }: { children: ReactNode }) {
  return (
    <Directed direction="ltr">
      <div dir="ltr" style={{ display: 'contents' }}>
        {children}
      </div>
    </Directed>
  )
}

function Directed({ direction, children }: { direction: Direction; children: ReactNode }) {
  const { language } = useTranslate()
  return (
    <CacheProvider value={styleSheets[direction]}>
      <ThemeProvider theme={themeOf(language, direction)}>{children}</ThemeProvider>
    </CacheProvider>
  )
}
