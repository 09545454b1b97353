/*
 * Presents plain Material UI controls, text fields, a card and the text styles as four examples of
 * one gallery section. The components take no props and hold no React state: inputs start from
 * defaultValue or defaultChecked and then keep their own value. The exported section hands over
 * the component functions uncalled, leaving it to the gallery to render them.
 */
import {
  Badge,
  Card,
  CardContent,
  Checkbox,
  Chip,
  FormControlLabel,
  Radio,
  RadioGroup,
  Slider,
  Stack,
  Switch,
  TextField,
  Typography,
} from '@mui/material'
import type { GallerySection } from '../section'

/**
 * The four combinations of checked and disabled, spread onto both Switch and Checkbox. The JSON
 * text of an entry is also its React key, so two equal entries would collide; the first gives
 * "{}".
 */
const onOff = [{}, { defaultChecked: true }, { disabled: true }, { disabled: true, defaultChecked: true }]

function Switches() {
  return (
    <Stack>
      {[Switch, Checkbox].map((Control) => (
        <Stack direction="row" key={Control === Switch ? 'switch' : 'checkbox'}>
          {onOff.map((props) => (
            <Control
              key={JSON.stringify(props)}
              {...props}
              slotProps={{ input: { 'aria-label': 'Example' } }}
            />
          ))}
        </Stack>
      ))}
      <RadioGroup row defaultValue="a">
        <FormControlLabel value="a" control={<Radio />} label="اول" />
        <FormControlLabel value="b" control={<Radio />} label="دوم" />
        <FormControlLabel value="c" disabled control={<Radio />} label="سوم" />
      </RadioGroup>
      <Slider defaultValue={30} aria-label="Example" />
    </Stack>
  )
}

function Fields() {
  return (
    <Stack spacing={2}>
      <TextField label="نام" placeholder="Sara" />
      <TextField label="نام" defaultValue="سارا احمدی" />
      <TextField label="نام" defaultValue="سارا" error helperText="این نام کوتاه است" />
      <TextField label="نام" defaultValue="سارا" disabled />
      <TextField label="درباره من" multiline minRows={3} defaultValue="مربی بدنسازی" />
    </Stack>
  )
}

/**
 * The "Strength" chip needs its empty onDelete: Material UI draws the delete icon only when a
 * handler is present. Pressing it removes nothing.
 */
function Cards() {
  return (
    <Card>
      <CardContent>
        <Typography variant="titleMedium">برنامه چهار هفته‌ای</Typography>
        <Typography variant="bodyMedium">سه جلسه در هفته</Typography>
        <Stack direction="row" spacing={2} sx={{ mt: 2, alignItems: 'center' }}>
          <Chip label="قدرتی" />
          <Chip label="Strength" onDelete={() => {}} />
          <Badge badgeContent={12}>
            <Chip label="پیام‌ها" />
          </Badge>
        </Stack>
      </CardContent>
    </Card>
  )
}

/**
 * Without as const this would widen to string[], and the variant prop would no longer accept the
 * entries.
 */
const styles = [
  'displaySmall',
  'headlineMedium',
  'headlineSmall',
  'titleLarge',
  'titleMedium',
  'titleSmall',
  'bodyLarge',
  'bodyMedium',
  'bodySmall',
  'labelLarge',
  'labelMedium',
  'labelSmall',
] as const

/**
 * Returns a bare array with no wrapper element, so the style name doubles as the key and must stay
 * unique.
 */
function Texts() {
  return styles.map((style) => (
    <Typography key={style} variant={style}>
      {style} نمونهٔ متن ۱۲۳
    </Typography>
  ))
}

export const section: GallerySection = {
  title: 'Controls and texts',
  examples: { fields: Fields, controls: Switches, card: Cards, texts: Texts },
}
