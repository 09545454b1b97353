import { styled } from '@mui/material/styles'

/** A time, an amount or a share in Persian figures, with its sign. */
const number = /([۰-۹]+(?:[:٬٫][۰-۹]+)*٪?)/

/**
 * A text whose numbers change while one looks. What stands around them stays in its place, and their figures stand close
 * together: the font's equally wide figures are as wide as its widest, which tears Persian numbers apart.
 */
export function SteadyNumbers({ text }: { text: string }) {
  return (
    <Text>
      {text.split(number).map((part, index) => {
        if (index % 2 === 0) return part
        // What lies before the last sign ends there, and what follows begins there: so the sign does not move.
        const last = part.lastIndexOf(':') + 1
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: a text has its numbers in one order
          <span key={index} dir="ltr" className="number">
            {last > 0 && <Figures text={part.slice(0, last)} align="end" />}
            <Figures text={part.slice(last)} align={last > 0 ? 'start' : 'center'} />
          </span>
        )
      })}
    </Text>
  )
}

function Figures({ text, align }: { text: string; align: 'start' | 'center' | 'end' }) {
  const others = text.replace(/[۰-۹]/g, '').length
  return (
    <span
      className="figures"
      style={{ minWidth: `${widest * (text.length - others) + sign * others}em`, textAlign: align }}
    >
      {text}
    </span>
  )
}

/** Of the font, in heavy letters: its "۳" and its ":". */
const widest = 0.68
const sign = 0.4

const Text = styled('span')({
  fontVariantNumeric: 'tabular-nums',
  '.number': { display: 'inline-block', whiteSpace: 'nowrap', fontVariantNumeric: 'normal' },
  '.figures': { display: 'inline-block' },
})
