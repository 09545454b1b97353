import CakeOutlined from '@mui/icons-material/CakeOutlined'
import CategoryOutlined from '@mui/icons-material/CategoryOutlined'
import CheckRounded from '@mui/icons-material/CheckRounded'
import CloseRounded from '@mui/icons-material/CloseRounded'
import GroupOutlined from '@mui/icons-material/GroupOutlined'
import GroupsOutlined from '@mui/icons-material/GroupsOutlined'
import HistoryRounded from '@mui/icons-material/HistoryRounded'
import KeyboardArrowDownRounded from '@mui/icons-material/KeyboardArrowDownRounded'
import PersonOutlineRounded from '@mui/icons-material/PersonOutlineRounded'
import PlaceOutlined from '@mui/icons-material/PlaceOutlined'
import RefreshRounded from '@mui/icons-material/RefreshRounded'
import SchoolOutlined from '@mui/icons-material/SchoolOutlined'
import SportsOutlined from '@mui/icons-material/SportsOutlined'
import StarOutlineRounded from '@mui/icons-material/StarOutlineRounded'
import SwapVertRounded from '@mui/icons-material/SwapVertRounded'
import TuneRounded from '@mui/icons-material/TuneRounded'
import { Box, Button, Divider, IconButton, Stack, type SvgIcon, Typography } from '@mui/material'
import { type ReactNode, useEffect, useState } from 'react'
import { formatNumber } from '@/core/formats/format_number'
import type { TextKey } from '@/core/texts/text_table'
import { type Translate, useTranslate } from '@/core/texts/translate'
import {
  catalogLabel,
  disciplineName,
  groupName,
  type WorkspaceCategory,
} from '@/domain/workspace/workspace_category'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useChoice } from '@/platform/navigation/use_choice'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppDropdownField } from '@/presentation/shared/forms/app_dropdown_field'
import { AppPickerField } from '@/presentation/shared/forms/app_picker_field'
import { AppSingleChoiceGroup } from '@/presentation/shared/forms/app_single_choice_group'
import { showWheelPickerSheet } from '@/presentation/shared/pickers/wheel_picker_sheet'
import { PlaceFields } from '@/presentation/shared/places/place_fields'
import {
  applicable,
  chosenPlace,
  type ExploreChoices,
  type ExploreSort,
  exploreSorts,
  noChoices,
  scopeOf,
} from './explore_choices'
import type { ExploreCubit } from './explore_cubit'

const ages = Array.from({ length: 98 }, (_, index) => index + 3)
const wide = 520

export const showExploreFilters = (navigator: AppNavigator, translate: Translate, cubit: ExploreCubit) =>
  void navigator.push(() => <ExploreFilterSheet cubit={cubit} />, {
    kind: 'topSheet',
    label: translate.get('label.explore_filters'),
  })

/** The filters for the list of people. Changes take effect when the user applies them. */
function ExploreFilterSheet({ cubit }: { cubit: ExploreCubit }) {
  const translate = useTranslate()
  const close = useClose()
  const { disciplines, openCategoryId } = useCubitState(cubit)
  const [draft, setDraft] = useState(cubit.state.choices)
  const place = useOwned(cubit.createPlaceChoice)
  useEffect(() => {
    void cubit.loadDisciplines()
    void place.loadCountries()
    const { country, province, city } = cubit.state.choices
    const has = (options: readonly { id: string }[], wanted: { id: string }) =>
      options.some(({ id }) => id === wanted.id)
    const reopen = async () => {
      if (country) await place.chooseCountry(country.id)
      // The list may have failed to load, or the user may have chosen something else meanwhile.
      if (province && place.state.provinceId === null && has(place.state.provinces, province)) {
        await place.chooseProvince(province.id)
      }
      if (city && place.state.cityId === null && has(place.state.cities, city)) {
        place.chooseCity(city.id)
      }
    }
    void reopen()
  }, [cubit, place])

  const change = (changes: Partial<ExploreChoices>) => setDraft((before) => ({ ...before, ...changes }))
  const scope = scopeOf(draft, openCategoryId)
  const isScoped = draft.role !== null && scope.categoryId !== null
  const apply = () => {
    void cubit.choose({ ...applicable(draft, openCategoryId), ...chosenPlace(place.state, draft) })
    close()
  }
  const reset = () => {
    setDraft(noChoices)
    place.clear()
  }
  return (
    <Box
      sx={{
        display: 'flex',
        flexDirection: 'column',
        maxHeight: '88dvh',
        paddingTop: 'env(safe-area-inset-top)',
      }}
    >
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '12px', padding: '12px 16px' }}>
        <TuneRounded color="primary" />
        <Box sx={{ flex: 1 }}>
          <Typography component="h2" variant="titleMedium" sx={{ fontWeight: 700 }}>
            {translate.get('label.explore_filters')}
          </Typography>
          <Typography variant="bodySmall" sx={{ color: 'text.secondary' }}>
            {translate.get('label.filter_results_hint')}
          </Typography>
        </Box>
        <IconButton aria-label={translate.get('label.close')} onClick={() => close()}>
          <CloseRounded />
        </IconButton>
      </Box>
      <Divider />
      <Stack spacing="20px" sx={{ flex: 1, overflow: 'auto', padding: '16px' }}>
        <ScopeFields
          disciplines={disciplines}
          scope={scope}
          onChanged={(chosen) => change({ scope: chosen })}
        />
        <Section icon={GroupsOutlined} title="label.role">
          <AppSingleChoiceGroup
            selected={draft.role}
            onSelected={(role) => change({ role })}
            columnsFor={(width) => (width >= wide ? 4 : 3)}
            options={[
              { value: null, label: translate.get('label.all') },
              { value: 'member', label: translate.get('label.member'), icon: GroupOutlined },
              { value: 'mentor', label: translate.get('label.mentor'), icon: SchoolOutlined },
            ]}
          />
        </Section>
        <Section icon={PersonOutlineRounded} title="label.gender">
          <AppSingleChoiceGroup
            selected={draft.gender}
            onSelected={(gender) => change({ gender })}
            columnsFor={(width) => (width >= wide ? 4 : 3)}
            options={[
              { value: null, label: translate.get('label.all') },
              { value: 'female', label: translate.get('label.gender_female') },
              { value: 'male', label: translate.get('label.gender_male') },
            ]}
          />
        </Section>
        <Section icon={CakeOutlined} title="label.age_range">
          <Box sx={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: '8px' }}>
            <AgeField
              title="label.min_age"
              value={draft.minAge}
              onChanged={(minAge) =>
                change({ minAge, maxAge: draft.maxAge && Math.max(draft.maxAge, minAge) })
              }
            />
            <AgeField
              title="label.max_age"
              value={draft.maxAge}
              onChanged={(maxAge) =>
                change({ maxAge, minAge: draft.minAge && Math.min(draft.minAge, maxAge) })
              }
            />
          </Box>
        </Section>
        <Section icon={PlaceOutlined} title="label.location">
          <PlaceFields place={place} allowsPart />
        </Section>
        {isScoped && <SkillFields draft={draft} change={change} />}
        <Section icon={SwapVertRounded} title="label.sort">
          <AppSingleChoiceGroup<ExploreSort>
            selected={applicable(draft, openCategoryId).sort}
            onSelected={(sort) => sort && change({ sort })}
            columnsFor={(width) => (width >= wide ? 3 : 2)}
            options={(Object.keys(exploreSorts) as ExploreSort[])
              .filter((sort) => isScoped || !exploreSorts[sort].isScoped)
              .map((sort) => ({ value: sort, label: translate.get(exploreSorts[sort].label) }))}
          />
        </Section>
      </Stack>
      <Divider />
      <Box sx={{ display: 'flex', gap: '8px', padding: '12px 16px' }}>
        <Button startIcon={<RefreshRounded />} onClick={reset}>
          {translate.get('label.reset')}
        </Button>
        <Button variant="filled" startIcon={<CheckRounded />} onClick={apply} sx={{ flex: 1 }}>
          {translate.get('label.apply_filters')}
        </Button>
      </Box>
    </Box>
  )
}

function Section({
  icon: Icon,
  title,
  children,
}: {
  icon: typeof SvgIcon
  title: TextKey
  children: ReactNode
}) {
  const translate = useTranslate()
  return (
    <Box component="section">
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px', marginBottom: '8px' }}>
        <Icon color="primary" fontSize="small" />
        <Typography component="h3" variant="titleSmall">
          {translate.get(title)}
        </Typography>
      </Box>
      {children}
    </Box>
  )
}

interface ScopeFieldsProps {
  disciplines: readonly WorkspaceCategory[]
  scope: { groupId: string | null; categoryId: string | null }
  onChanged: (scope: { groupId: string | null; categoryId: string | null }) => void
}

/** Fields to choose a group of sports, and a sport in it. */
function ScopeFields({ disciplines, scope, onChanged }: ScopeFieldsProps) {
  const translate = useTranslate()
  const { language } = translate
  const all = { value: null, label: translate.get('label.all') }
  const groups = new Map([...disciplines].reverse().map((discipline) => [discipline.groupId, discipline]))
  const inGroup = disciplines.filter(({ groupId }) => scope.groupId === null || groupId === scope.groupId)
  return (
    <Stack spacing="8px">
      <AppDropdownField<string | null>
        label={translate.get('workspace.group_filter')}
        hint={translate.get('workspace.group_filter')}
        leadingIcon={CategoryOutlined}
        value={scope.groupId}
        items={[
          all,
          ...[...groups.values()].reverse().map((discipline) => ({
            value: discipline.groupId,
            label: catalogLabel(groupName(discipline, language)),
          })),
        ]}
        onChanged={(groupId) => onChanged({ groupId, categoryId: null })}
      />
      <AppDropdownField<string | null>
        label={translate.get('workspace.discipline_filter')}
        hint={translate.get('workspace.discipline_filter')}
        leadingIcon={SportsOutlined}
        value={scope.categoryId}
        items={[
          all,
          ...inGroup.map((discipline) => ({
            value: discipline.id,
            label: catalogLabel(disciplineName(discipline, language)),
          })),
        ]}
        onChanged={(categoryId) => onChanged({ ...scope, categoryId })}
      />
    </Stack>
  )
}

interface SkillFieldsProps {
  draft: ExploreChoices
  change: (changes: Partial<ExploreChoices>) => void
}

/** Filters that compare people in one role and one sport. */
function SkillFields({ draft, change }: SkillFieldsProps) {
  const translate = useTranslate()
  const any = { value: null, label: translate.get('sports.explore.no_minimum') }
  return (
    <Stack spacing="8px">
      <AppDropdownField<number | null>
        label={translate.get('sports.explore.minimum_rating')}
        hint={translate.get('sports.explore.minimum_rating')}
        leadingIcon={StarOutlineRounded}
        value={draft.minRating}
        items={[
          any,
          ...[1, 2, 3, 4, 5].map((value) => ({ value, label: formatNumber(value, translate.language) })),
        ]}
        onChanged={(minRating) => change({ minRating })}
      />
      <AppDropdownField<number | null>
        label={translate.get('sports.explore.minimum_experience')}
        hint={translate.get('sports.explore.minimum_experience')}
        leadingIcon={HistoryRounded}
        value={draft.minExperienceMonths}
        items={[
          any,
          ...[6, 12].map((n) => ({ value: n, label: translate.get('label.months', { n }) })),
          ...[2, 5, 10].map((n) => ({ value: n * 12, label: translate.get('label.years', { n }) })),
        ]}
        onChanged={(minExperienceMonths) => change({ minExperienceMonths })}
      />
    </Stack>
  )
}

interface AgeFieldProps {
  title: 'label.min_age' | 'label.max_age'
  value: number | null
  onChanged: (age: number) => void
}

function AgeField({ title, value, onChanged }: AgeFieldProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const label = translate.get(title)
  const write = (age: number) => formatNumber(age, translate.language)
  const choose = useChoice(
    () =>
      showWheelPickerSheet(navigator, {
        icon: CakeOutlined,
        title: label,
        options: ages.map((age) => ({ value: age, label: write(age) })),
        selectedValue: value,
        fallbackIndex: 17,
      }),
    onChanged,
  )
  return (
    <AppPickerField
      compact
      aria-haspopup="dialog"
      label={label}
      hint={label}
      valueText={value === null ? null : `${label}: ${write(value)}`}
      trailingIcon={KeyboardArrowDownRounded}
      onTap={choose}
    />
  )
}
