import { Box, ButtonBase, CircularProgress, type SvgIcon, Typography } from '@mui/material'
import type { AriaAttributes, Ref } from 'react'
import { withAlpha } from '@/core/theme/colors'
import { fieldErrorColor } from '@/core/theme/components/inputs'
import { ScaleDown } from '@/presentation/shared/layout/scale_down'
import { VisuallyHidden } from '@/presentation/shared/layout/visually_hidden'
import { useFieldErrorId } from './app_form_field'

interface AppPickerFieldProps extends Pick<AriaAttributes, 'aria-haspopup'> {
  ref?: Ref<HTMLButtonElement>
  /** In the compact form, the label is only for screen readers, unless `isNamed` is true. */
  label: string
  /** Shows the label on the upper edge, like that of a text field. */
  isNamed?: boolean
  valueText?: string | null
  /** Shown while there is no value. */
  hint: string
  enabled?: boolean
  leadingIcon?: typeof SvgIcon
  trailingIcon?: typeof SvgIcon
  loading?: boolean
  compact?: boolean
  onTap?: () => void
}

/**
 * The look of fields whose value is chosen in a menu, sheet or dialog. `AppFormField` around it makes it a field of a
 * form.
 */
export function AppPickerField({
  ref,
  label,
  isNamed = false,
  valueText,
  hint,
  enabled = true,
  leadingIcon: LeadingIcon,
  trailingIcon: TrailingIcon,
  loading = false,
  compact = false,
  onTap,
  ...aria
}: AppPickerFieldProps) {
  const errorId = useFieldErrorId()
  const Value = compact ? CompactValue : StackedValue
  const text = valueText || hint
  const hasName = isNamed && label !== text
  return (
    <ButtonBase
      {...aria}
      ref={ref}
      disabled={!enabled}
      aria-describedby={errorId}
      aria-busy={loading}
      onClick={onTap}
      sx={({ roles }) => ({
        width: '100%',
        // 48 px, and more with a larger font.
        height: compact ? 'calc(20px + 1.75rem)' : undefined,
        // The height of two lines, label and value, even if only the hint is shown.
        minHeight: compact ? undefined : 'calc(30px + 2.5rem)',
        padding: compact ? '0 8px' : '14px 16px',
        gap: compact ? '4px' : '8px',
        border: '1px solid',
        borderColor: hasName ? 'transparent' : 'var(--edge)',
        '--edge': errorId ? fieldErrorColor : withAlpha(roles.outline, 0.5),
        borderRadius: '12px',
        backgroundColor: enabled ? roles.surface : withAlpha(roles.surfaceContainerHighest, 0.3),
        color: enabled ? roles.onSurfaceVariant : withAlpha(roles.onSurface, 0.38),
        textAlign: 'start',
      })}
    >
      {LeadingIcon && <LeadingIcon sx={{ fontSize: 20, marginInlineEnd: '4px' }} />}
      {hasName && <Name>{label}</Name>}
      <Value label={label} text={text} isValue={Boolean(valueText)} enabled={enabled} />
      {loading && <CircularProgress size={20} thickness={4.4} aria-hidden />}
      {!loading && TrailingIcon && <TrailingIcon sx={{ fontSize: compact ? 16 : 20 }} />}
    </ButtonBase>
  )
}

/** The field's edge, with its label. Hidden from screen readers, which read the label with the value. */
function Name({ children }: { children: string }) {
  return (
    <Box component="fieldset" aria-hidden sx={edgeStyle}>
      <Typography component="legend" variant="bodySmall" noWrap>
        {children}
      </Typography>
    </Box>
  )
}

const edgeStyle = {
  position: 'absolute',
  // Puts the middle of the legend on the edge.
  inset: 'calc(-0.5rem - 1px) -1px -1px',
  minWidth: 0,
  margin: 0,
  padding: '0 12px',
  border: '1px solid var(--edge)',
  borderRadius: 'inherit',
  pointerEvents: 'none',
  '& > legend': { maxWidth: '100%', padding: '0 4px', lineHeight: '1rem', color: 'inherit' },
} as const

interface ValueProps {
  label: string
  text: string
  /** False: the text is only the hint. */
  isValue: boolean
  enabled: boolean
}

function CompactValue({ label, text, isValue, enabled }: ValueProps) {
  return (
    <Typography
      component="span"
      variant="bodyMedium"
      sx={({ roles }) => ({
        flex: 1,
        minWidth: 0,
        fontWeight: isValue ? 500 : 400,
        color: textColor(roles.onSurface, isValue, enabled),
      })}
    >
      {label !== text && <VisuallyHidden>{label}</VisuallyHidden>}
      <ScaleDown>{text}</ScaleDown>
    </Typography>
  )
}

function StackedValue({ label, text, isValue, enabled }: ValueProps) {
  return (
    <span style={{ flex: 1, minWidth: 0 }}>
      {label !== text && (
        <Typography
          component="span"
          variant="labelSmall"
          noWrap
          sx={({ roles }) => ({ display: 'block', marginBottom: '4px', color: roles.onSurfaceVariant })}
        >
          {label}
        </Typography>
      )}
      <Typography
        component="span"
        variant="bodyMedium"
        noWrap
        sx={({ roles }) => ({
          display: 'block',
          color: textColor(roles.onSurface, isValue, enabled),
        })}
      >
        {text}
      </Typography>
    </span>
  )
}

const textColor = (onSurface: string, isValue: boolean, enabled: boolean) =>
  withAlpha(onSurface, !enabled ? 0.38 : isValue ? 1 : 0.65)
