import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import { Stack } from '@mui/material'
import { type ReactNode, useEffect, useState } from 'react'
import { formatNumber } from '@/core/formats/format_number'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { useService } from '@/platform/service_locator/use_service'
import { DrawerMenuTile } from '@/presentation/shared/drawer/drawer_menu_tile'
import { DrawerSection } from '@/presentation/shared/drawer/drawer_section'
import { DrawerEntries, type DrawerEntry, type DrawerSituation, drawerPlaces } from './drawer_entries'

interface DrawerEntriesViewProps {
  situation: DrawerSituation
  openPage: (build: () => ReactNode) => void
}

/** The entries that features have registered. They open the pages that have no tab. */
export function DrawerEntriesView({ situation, openPage }: DrawerEntriesViewProps) {
  const translate = useTranslate()
  const entries = useService(DrawerEntries)
  const [expanded, setExpanded] = useState<ReadonlySet<string>>(new Set())
  const toggle = (place: string) => {
    const next = new Set(expanded)
    if (!next.delete(place)) next.add(place)
    setExpanded(next)
  }
  const tile = (entry: DrawerEntry) => (
    <EntryTile key={entry.title} entry={entry} situation={situation} openPage={openPage} />
  )
  return (
    <Stack spacing="8px">
      {drawerPlaces.map((place) => {
        const { name } = place
        const shown = entries.at(name, situation)
        if (!('heading' in place)) return shown.map(tile)
        if (shown.length === 0) return null
        return (
          <DrawerSection
            key={name}
            label={translate.get(place.heading.title)}
            icon={place.heading.icon}
            expanded={expanded.has(name)}
            onToggle={() => toggle(name)}
          >
            <Stack spacing="4px">{shown.map(tile)}</Stack>
          </DrawerSection>
        )
      })}
    </Stack>
  )
}

function EntryTile({ entry, situation, openPage }: DrawerEntriesViewProps & { entry: DrawerEntry }) {
  const translate = useTranslate()
  const { accountId } = situation
  const [waiting, setWaiting] = useState(0)
  useEffect(() => {
    const subscription = entry.watchWaiting?.(accountId).subscribe(setWaiting)
    return () => subscription?.unsubscribe()
  }, [entry, accountId])
  return (
    <DrawerMenuTile
      label={translate.get(entry.title)}
      subtitle={entry.subtitle?.(situation, translate.language)}
      icon={entry.icon}
      badge={waiting > 0 ? formatNumber(waiting, translate.language) : undefined}
      trailing={<ChevronRightRounded sx={mirroredIcon} />}
      onTap={() => openPage(() => entry.build(situation))}
    />
  )
}
