import type { ComponentProps, Ref } from 'react'
import { Virtualizer as LibraryVirtualizer, type VirtualizerHandle, type VirtualizerProps } from 'virtua'

interface Props<Row> extends Omit<VirtualizerProps<Row>, 'as'> {
  ref?: Ref<VirtualizerHandle>
}

/** Renders of many rows those that are in sight. */
export function Virtualizer<Row>(props: Props<Row>) {
  return <LibraryVirtualizer {...props} as={TouchableRows} />
}

/** The library makes its rows untouchable while they scroll and a moment longer: that swallows a quick tap. */
function TouchableRows({ style, ...others }: ComponentProps<'div'>) {
  return <div {...others} style={{ ...style, pointerEvents: undefined }} />
}
