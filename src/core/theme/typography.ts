import type { TypographyStyle } from '@mui/material/styles'
import type { Language } from '../texts/language'
import { black, white } from './colors'
import { lightDark } from './light_dark'

const strong = lightDark('#000', '#fff')
const plain = lightDark(black(0.87), '#fff')
const soft = lightDark(black(0.6), white(0.7))

// Weight, size, line height, letter spacing and colour. The lengths are pixels at the default font size.
const styles = {
  displayLarge: [400, 57, 64, -0.25, soft],
  displayMedium: [400, 45, 52, 0, soft],
  displaySmall: [400, 36, 44, 0, soft],
  headlineLarge: [400, 32, 40, 0, soft],
  headlineMedium: [400, 28, 36, 0, soft],
  headlineSmall: [400, 24, 32, 0, plain],
  titleLarge: [500, 22, 28, 0, plain],
  titleMedium: [500, 16, 24, 0.15, plain],
  titleSmall: [500, 14, 20, 0.1, strong],
  bodyLarge: [400, 16, 24, 0.5, plain],
  bodyMedium: [400, 14, 20, 0.25, plain],
  bodySmall: [400, 12, 16, 0.4, soft],
  labelLarge: [600, 14, 20, 0.1, plain],
  labelMedium: [500, 12, 16, 0.5, strong],
  labelSmall: [500, 11, 16, 0.5, strong],
} as const

export type TextStyleName = keyof typeof styles
type TextStyles = Record<TextStyleName, TypographyStyle>
type MuiVariant = 'h1' | 'h2' | 'h3' | 'h4' | 'h5' | 'h6'
type OtherMuiVariant = 'subtitle1' | 'subtitle2' | 'body1' | 'body2' | 'caption' | 'overline'

declare module '@mui/material/styles' {
  interface TypographyVariants extends TextStyles {}
  interface TypographyVariantsOptions extends Partial<TextStyles> {}
}

declare module '@mui/material/Typography' {
  interface TypographyPropsVariantOverrides
    extends Record<TextStyleName, true>,
      Record<MuiVariant | OtherMuiVariant, false> {}
}

/** The fonts are defined in `fonts.css`. */
const fontFamily = 'var(--font)'

/**
 * The HTML element of each text style: a paragraph, unless a view sets another one. The look of a text does not make it
 * a heading.
 */
export const textElements = Object.fromEntries(Object.keys(styles).map((name) => [name, 'p']))

/** Returns the text styles. Their sizes scale with the user's font size. */
export function buildTypography(language: Language) {
  const variants = Object.fromEntries(
    Object.entries(styles).map(([name, [fontWeight, size, lineHeight, letterSpacing, color]]) => [
      name,
      {
        fontFamily,
        fontWeight,
        fontSize: `${size / 16}rem`,
        lineHeight: lineHeight / size,
        // Persian letters are joined; space between them would tear words apart.
        letterSpacing: language === 'fa' ? 0 : `${letterSpacing / size}em`,
        color,
      },
    ]),
  ) as TextStyles
  const { color: _, ...button } = variants.labelLarge
  return {
    ...variants,
    fontFamily,
    fontWeightMedium: 500,
    fontWeightBold: 700,
    // Styles that the library's own components use.
    body1: variants.bodyLarge,
    body2: variants.bodyMedium,
    h6: variants.titleLarge,
    subtitle1: variants.titleMedium,
    subtitle2: variants.titleSmall,
    caption: variants.bodySmall,
    button: { ...button, textTransform: 'none' as const },
  }
}
