import type { ComponentProps, Ref } from 'react'
import { Virtualizer as LibraryVirtualizer, type VirtualizerHandle, type VirtualizerProps } from 'virtua'

interface Props<Row> extends Omit<VirtualizerProps<Row>, 'as'> {
  ref?: Ref<VirtualizerHandle>
}

/** Renders the rows of a long list that are in sight or near it, and those in `keepMounted`. */
export function Virtualizer<Row>(props: Props<Row>) {
  return <LibraryVirtualizer {...props} as={TouchableRows} />
}

/** The library makes its rows ignore taps while they scroll and a moment longer, which would lose quick taps. */
function TouchableRows({ style, ...others }: ComponentProps<'div'>) {
  return <div {...others} style={{ ...style, pointerEvents: undefined }} />
}
