import { Box } from '@mui/material'
import {
  type KeyboardEvent,
  type TouchEvent,
  type UIEvent,
  useEffect,
  useEffectEvent,
  useId,
  useLayoutEffect,
  useRef,
} from 'react'
import { flushSync } from 'react-dom'
import { withAlpha } from '@/core/theme/colors'
import { textScale } from '@/presentation/shared/layout/text_scale'
import { useTurning } from './use_turning'

interface FlatWheelPickerProps {
  /** What is chosen here, for screen readers. */
  label: string
  selectedIndex: number
  itemCount: number
  labelBuilder: (index: number) => string
  /**
   * Hears at once of what was tapped or reached with a key, and of each item that a finger turns past the middle, not only
   * of the one where the wheel stops.
   */
  onSelectedItemChanged: (index: number) => void
}

const itemsPerPage = 5
/** A mouse wheel moves by notches, each of which is one item here; touchpads begin with smaller steps and scroll. */
const smallestNotch = 50
const steps: Record<string, number> = {
  ArrowUp: -1,
  ArrowDown: 1,
  PageUp: -itemsPerPage,
  PageDown: itemsPerPage,
  Home: Number.NEGATIVE_INFINITY,
  End: Number.POSITIVE_INFINITY,
}

/** A column of options that is turned until the wanted one stands in the middle. */
export function FlatWheelPicker({
  label,
  selectedIndex,
  itemCount,
  labelBuilder,
  onSelectedItemChanged,
}: FlatWheelPickerProps) {
  const id = useId()
  const wheel = useRef<HTMLDivElement>(null)
  const reportedIndex = useRef(-1)
  /** Where a tap or a key has sent the wheel, until it arrives: the next key counts from there. */
  const destination = useRef<number | null>(null)
  const turning = useTurning()
  const itemExtent = 18 * textScale() + 30

  // The wheel follows its owner, but not the echo of its own reports: that would hold up the user's finger.
  useLayoutEffect(() => {
    if (selectedIndex === reportedIndex.current) return
    reportedIndex.current = selectedIndex
    wheel.current?.scrollTo({ top: selectedIndex * itemExtent, behavior: 'instant' })
  }, [selectedIndex, itemExtent])

  const indexes = Array.from({ length: itemCount }, (_, index) => index)
  const inRange = (index: number) => Math.max(0, Math.min(itemCount - 1, index))
  const choose = (index: number) => {
    if (index === reportedIndex.current) return
    reportedIndex.current = index
    onSelectedItemChanged(index)
  }
  const report = ({ currentTarget }: UIEvent) => {
    // What it passes on its way to there was not chosen.
    if (!turning.goesOn() || destination.current !== null) return
    const index = inRange(Math.round(currentTarget.scrollTop / itemExtent))
    // At once, in the same frame: whoever confirms now means what stands in the middle.
    flushSync(() => choose(index))
  }
  const letGo = ({ touches }: TouchEvent) => turning.begin(touches.length > 0)
  const turnTo = (index: number) => {
    destination.current = index
    wheel.current?.scrollTo({ top: index * itemExtent })
    choose(index)
  }
  const turnBy = (step: number) => turnTo(inRange((destination.current ?? reportedIndex.current) + step))
  const turnByKey = (event: KeyboardEvent) => {
    // It scrolls by itself.
    if (event.key === ' ') turning.begin()
    const step = steps[event.key]
    if (step === undefined) return
    event.preventDefault()
    turnBy(step)
  }
  const turnByNotch = useEffectEvent((event: WheelEvent) => {
    turning.begin()
    if (!event.cancelable || Math.abs(event.deltaY) < smallestNotch) return
    event.preventDefault()
    turnBy(Math.sign(event.deltaY))
  })
  useEffect(() => {
    const element = wheel.current
    const listen = (event: WheelEvent) => turnByNotch(event)
    element?.addEventListener('wheel', listen, { passive: false })
    return () => element?.removeEventListener('wheel', listen)
  }, [])

  return (
    <Box sx={{ position: 'relative', height: '100%', containerType: 'size' }}>
      <SelectionMark itemExtent={itemExtent} isRound={/^[0-9۰-۹٠-٩]+$/.test(labelBuilder(selectedIndex))} />
      <Box
        ref={wheel}
        role="listbox"
        tabIndex={0}
        aria-label={label}
        aria-activedescendant={`${id}${selectedIndex}`}
        onScroll={report}
        onScrollEnd={(event) => {
          destination.current = null
          report(event)
        }}
        onKeyDown={turnByKey}
        onTouchStart={(event) => {
          // Dragging the wheel down must not drag away the sheet in which it stands.
          event.nativeEvent.stopPropagation()
          turning.begin(true)
          destination.current = null
        }}
        onTouchEnd={letGo}
        onTouchCancel={letGo}
        sx={({ roles, typography }) => ({
          ...typography.titleMedium,
          position: 'relative',
          height: '100%',
          paddingBlock: `calc(50cqh - ${itemExtent / 2}px)`,
          overflow: 'hidden auto',
          overscrollBehaviorY: 'contain',
          scrollSnapType: 'y mandatory',
          scrollbarWidth: 'none',
          outline: 'none',
          textAlign: 'center',
          '@media (prefers-reduced-motion: no-preference)': { scrollBehavior: 'smooth' },
          '& > *': {
            height: itemExtent,
            paddingInline: '16px',
            overflow: 'hidden',
            lineHeight: `${itemExtent}px`,
            textOverflow: 'ellipsis',
            whiteSpace: 'nowrap',
            scrollSnapAlign: 'center',
            cursor: 'pointer',
            fontWeight: 400,
            color: roles.onSurfaceVariant,
            opacity: 0.78,
          },
          '& > [aria-selected=true]': { fontWeight: 700, color: roles.primary, opacity: 1 },
        })}
      >
        {indexes.map((index) => (
          // biome-ignore lint/a11y/useFocusableInteractive: the wheel has the focus and names the active option.
          // biome-ignore lint/a11y/useKeyWithClickEvents: the wheel hears the keys.
          <div
            key={index}
            id={`${id}${index}`}
            role="option"
            aria-selected={index === selectedIndex}
            onClick={() => turnTo(index)}
          >
            {labelBuilder(index)}
          </div>
        ))}
      </Box>
    </Box>
  )
}

function SelectionMark({ itemExtent, isRound }: { itemExtent: number; isRound: boolean }) {
  const diameter = itemExtent + 8
  return (
    <Box
      data-testid="flat-wheel-selection"
      sx={({ roles }) => ({
        position: 'absolute',
        inset: 0,
        margin: 'auto',
        maxWidth: '100%',
        width: isRound ? diameter : 220,
        height: isRound ? diameter : itemExtent,
        border: `1.5px solid ${withAlpha(roles.primary, 0.4)}`,
        borderRadius: `${isRound ? diameter / 2 : 12}px`,
        backgroundColor: withAlpha(roles.primary, 0.06),
        transition: 'all 160ms ease-out',
        ':has(:focus-visible) > &': { borderColor: roles.primary },
      })}
    />
  )
}
