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
   * Called at once for an item that was tapped or reached by a key. While a finger turns the wheel, called for each
   * item that comes to the middle, not only for the one where the wheel stops.
   */
  onSelectedItemChanged: (index: number) => void
}

const itemsPerPage = 5
/** In pixels. Each notch of a mouse wheel turns by one item. Touchpads begin with smaller steps and scroll freely. */
const smallestNotch = 50
const steps: Record<string, number> = {
  ArrowUp: -1,
  ArrowDown: 1,
  PageUp: -itemsPerPage,
  PageDown: itemsPerPage,
  Home: Number.NEGATIVE_INFINITY,
  End: Number.POSITIVE_INFINITY,
}

/** A column of options, which the user turns until the wanted one is in the middle. */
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
  /** The index to which a tap or key is turning the wheel: the next key counts from there. Otherwise null. */
  const destination = useRef<number | null>(null)
  const turning = useTurning()
  const itemExtent = 18 * textScale() + 30

  // Scrolls to an index set by the owner, but not to one reported by the wheel: that would disturb the finger.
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
    // Ignores scrolling by a screen reader, and the items that the wheel only passes on its way to a chosen one.
    if (!turning.goesOn() || destination.current !== null) return
    const index = inRange(Math.round(currentTarget.scrollTop / itemExtent))
    // Renders in the same frame, because a user who confirms now means the item that is in the middle.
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
    // The browser scrolls the wheel for this key.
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
          // Keeps the sheet around the wheel from being dragged down together with it.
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
