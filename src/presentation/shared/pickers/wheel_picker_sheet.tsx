import CheckCircleOutlineRounded from '@mui/icons-material/CheckCircleOutlineRounded'
import { Box, Button, Divider, type SvgIcon, Typography } from '@mui/material'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { useAfterScrolling } from '@/presentation/shared/layout/use_after_scrolling'
import { FlatWheelPicker } from './flat_wheel_picker'

export interface WheelPickerOption<T> {
  value: T
  label: string
}

interface WheelPickerSheetOptions<T> {
  icon: typeof SvgIcon
  title: string
  options: readonly WheelPickerOption<T>[]
  selectedValue?: T | null
  /** Where the wheel begins if no option has the selected value. */
  fallbackIndex?: number
}

/** Lets the user choose a value by turning a wheel. Resolves with undefined if nothing was chosen. */
export async function showWheelPickerSheet<T>(
  navigator: AppNavigator,
  { icon, title, options, selectedValue, fallbackIndex = 0 }: WheelPickerSheetOptions<T>,
): Promise<T | undefined> {
  if (options.length === 0) return undefined
  const selected = options.findIndex(({ value }) => value === selectedValue)
  const start = Math.max(0, Math.min(options.length - 1, selected < 0 ? fallbackIndex : selected))
  const chosen = await navigator.push<number>(
    () => (
      <WheelPickerSheet
        icon={icon}
        title={title}
        labels={options.map(({ label }) => label)}
        startIndex={start}
      />
    ),
    { kind: 'sheet', label: title },
  )
  return chosen === undefined ? undefined : options[chosen]?.value
}

interface WheelPickerSheetProps {
  icon: typeof SvgIcon
  title: string
  labels: readonly string[]
  startIndex: number
}

function WheelPickerSheet({ icon, title, labels, startIndex }: WheelPickerSheetProps) {
  const translate = useTranslate()
  const close = useClose<number>()
  const [index, setIndex] = useState(startIndex)
  const confirm = useAfterScrolling(() => close(index))
  return (
    <Box
      sx={{
        width: '100%',
        maxWidth: 480,
        marginInline: 'auto',
        paddingBottom: 'env(safe-area-inset-bottom)',
      }}
    >
      <SheetHandle />
      <Box sx={{ display: 'flex', flexDirection: 'column', height: 'min(75dvh, 420px)' }}>
        <Box sx={{ display: 'flex', alignItems: 'center', gap: '12px', padding: '0 16px 16px' }}>
          <IconBadge icon={icon} size={44} radius={12} />
          <Typography component="h2" variant="titleMedium" sx={{ fontWeight: 700 }}>
            {title}
          </Typography>
        </Box>
        <Divider />
        <Box sx={{ flex: 1, minHeight: 0 }}>
          <FlatWheelPicker
            label={title}
            selectedIndex={index}
            itemCount={labels.length}
            labelBuilder={(each) => labels[each] ?? ''}
            onSelectedItemChanged={setIndex}
          />
        </Box>
        <Box sx={{ padding: '16px' }}>
          <Button variant="filled" fullWidth startIcon={<CheckCircleOutlineRounded />} onClick={confirm}>
            {translate.get('label.confirm_selection')}
          </Button>
        </Box>
      </Box>
    </Box>
  )
}
