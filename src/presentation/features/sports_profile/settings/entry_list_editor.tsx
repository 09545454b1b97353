import AddRounded from '@mui/icons-material/AddRounded'
import DeleteOutlineRounded from '@mui/icons-material/DeleteOutlineRounded'
import EmojiEventsOutlined from '@mui/icons-material/EmojiEventsOutlined'
import { Box, Button, ButtonBase, IconButton, Stack, Tooltip, Typography } from '@mui/material'
import { localDigits } from '@/core/formats/local_digits'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import type { WorkspaceProfileEntry } from '@/domain/sports_profile/sports_workspace_profile'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useChoice } from '@/platform/navigation/use_choice'
import { useAimedAt } from '@/platform/taps/use_aimed_at'
import { AppFieldLabel } from '@/presentation/shared/forms/app_field_label'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { YearBadge } from '../year_badge'
import { EntryEditorDialog } from './entry_editor_dialog'

interface EntryListEditorProps {
  entries: readonly WorkspaceProfileEntry[]
  enabled: boolean
  onChanged: (entries: readonly WorkspaceProfileEntry[]) => void
}

const mostEntries = 20

/** Lets users add, edit and delete the honours on their profile. */
export function EntryListEditor({ entries, enabled, onChanged }: EntryListEditorProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const add = useChoice(
    () => EntryEditorDialog.show(navigator, { title: translate.get('label.add_item'), entry: undefined }),
    (entry) => onChanged([...entries, entry]),
  )
  return (
    <Stack spacing="8px">
      <AppFieldLabel
        text={translate.get('label.honors')}
        trailing={
          <Typography variant="bodySmall">
            {localDigits(`${entries.length}/${mostEntries}`, translate.language)}
          </Typography>
        }
      />
      {entries.length === 0 && (
        <Typography variant="bodyMedium" sx={emptyStyle}>
          {translate.get('label.honors_hint')}
        </Typography>
      )}
      {entries.map((entry, place) => (
        <EntryTile
          // biome-ignore lint/suspicious/noArrayIndexKey: two honours can be the same
          key={place}
          entry={entry}
          enabled={enabled}
          onEdited={(edited) => onChanged(entries.with(place, edited))}
          onRemoved={() => onChanged(entries.toSpliced(place, 1))}
        />
      ))}
      <Button
        startIcon={<AddRounded />}
        disabled={!enabled || entries.length >= mostEntries}
        onClick={add}
        sx={{ alignSelf: 'start' }}
      >
        {translate.get('label.add_item')}
      </Button>
    </Stack>
  )
}

interface EntryTileProps {
  entry: WorkspaceProfileEntry
  enabled: boolean
  onEdited: (entry: WorkspaceProfileEntry) => void
  onRemoved: () => void
}

function EntryTile({ entry, enabled, onEdited, onRemoved }: EntryTileProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const edit = useChoice(
    () => EntryEditorDialog.show(navigator, { title: translate.get('label.honors'), entry }),
    onEdited,
  )
  const remove = translate.get('label.delete')
  const aimed = useAimedAt(entry)
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        alignItems: 'center',
        borderRadius: '12px',
        backgroundColor: withAlpha(roles.surfaceContainerHighest, 0.4),
      })}
    >
      <ButtonBase disabled={!enabled} onClick={edit} sx={tileStyle}>
        <EmojiEventsOutlined color="primary" />
        <Box sx={{ flex: 1, minWidth: 0, overflowWrap: 'anywhere' }}>
          <WrittenText component="div" variant="bodyLarge" sx={{ fontWeight: 600 }}>
            {entry.title}
          </WrittenText>
          {entry.description && (
            <WrittenText component="div" variant="bodySmall">
              {entry.description}
            </WrittenText>
          )}
        </Box>
        {entry.year !== null && <YearBadge year={entry.year} />}
      </ButtonBase>
      {enabled && (
        <Tooltip title={remove}>
          <IconButton ref={aimed} aria-label={remove} color="error" onClick={onRemoved}>
            <DeleteOutlineRounded />
          </IconButton>
        </Tooltip>
      )}
    </Box>
  )
}

const tileStyle = {
  flex: 1,
  minWidth: 0,
  gap: '12px',
  padding: '12px',
  borderRadius: '12px',
} as const

const emptyStyle = {
  padding: '16px',
  border: '1px solid',
  borderColor: 'divider',
  borderRadius: '12px',
  textAlign: 'center',
} as const
