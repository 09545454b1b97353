import { styled } from '@mui/material/styles'

/** A time, an amount or a percentage in Persian digits, with its separators and percent sign. */
const number = /([۰-۹]+(?:[:٬٫][۰-۹]+)*٪?)/

/**
 * A text whose numbers change while the user looks at it. Each number has room for the widest digits, so that the text
 * around it does not move. Within a number, Persian digits have their natural widths: the font's `tabular-nums` are all
 * as wide as the widest digit, which leaves large gaps.
 */
export function SteadyNumbers({ text }: { text: string }) {
  return (
    <Text>
      {text.split(number).map((part, index) => {
        if (index % 2 === 0) return part
        // The last ":" does not move: the digits before it end there, and those after it begin there.
        const last = part.lastIndexOf(':') + 1
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: the numbers of a text do not change their order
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

/**
 * In em, for the font's bold style: the width of the widest digit, "۳", and the space for any other character, such as
 * ":".
 */
const widest = 0.68
const sign = 0.4

const Text = styled('span')({
  fontVariantNumeric: 'tabular-nums',
  '.number': { display: 'inline-block', whiteSpace: 'nowrap', fontVariantNumeric: 'normal' },
  '.figures': { display: 'inline-block' },
})
