/*
 * Puts the form building blocks on show one by one, outside a form, in the states that are awkward
 * to reach in a real screen: disabled, loading, busy, compact or dependent on another field.
 * Components that need a value keep it in local state and pass it down with its setter, so the
 * examples do not affect each other. No data is fetched: lists are constants and the one delay is
 * a timer. The unsaved-changes example goes through the navigator instead, as its dialog opens
 * above the page.
 */
import CheckRounded from '@mui/icons-material/CheckRounded'
import EventOutlined from '@mui/icons-material/EventOutlined'
import FemaleRounded from '@mui/icons-material/FemaleRounded'
import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import KeyboardArrowDownRounded from '@mui/icons-material/KeyboardArrowDownRounded'
import MaleRounded from '@mui/icons-material/MaleRounded'
import { Button, Stack } from '@mui/material'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { UnsavedChangesDialog } from '@/presentation/shared/dialogs/unsaved_changes_dialog'
import { AppChoiceTile } from '@/presentation/shared/forms/app_choice_tile'
import { AppDropdownField } from '@/presentation/shared/forms/app_dropdown_field'
import { AppFieldLabel } from '@/presentation/shared/forms/app_field_label'
import { AppPickerField } from '@/presentation/shared/forms/app_picker_field'
import { AppSegmentedSwitch } from '@/presentation/shared/forms/app_segmented_switch'
import { AppSingleChoiceGroup } from '@/presentation/shared/forms/app_single_choice_group'
import { CodeField } from '@/presentation/shared/forms/code_field'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { GeographyCascadeFields } from '@/presentation/shared/forms/geography_cascade_fields'
import { SearchField } from '@/presentation/shared/forms/search_field'
import { AppSectionHeader } from '@/presentation/shared/layout/app_section_header'
import type { GallerySection } from '../section'

/**
 * The variants run from an empty field to a filled, a disabled and a compact one, ending with a
 * compact field that is loading and disabled together.
 */
function PickerFields() {
  const translate = useTranslate()
  const label = translate.get('label.birth_date')
  // Props common to all six fields. They are spread first, so anything written after them on a
  // field would win over the shared value.
  const face = { label, hint: label, trailingIcon: KeyboardArrowDownRounded }
  return (
    <Stack spacing={1}>
      <AppPickerField {...face} leadingIcon={EventOutlined} />
      <AppPickerField {...face} leadingIcon={EventOutlined} valueText={translate.get('month.jalali.mehr')} />
      <AppPickerField {...face} valueText={translate.get('month.jalali.mehr')} enabled={false} />
      <AppPickerField {...face} compact />
      <AppPickerField {...face} compact valueText={translate.get('month.jalali.mehr')} />
      <AppPickerField
        {...face}
        compact
        valueText={translate.get('month.jalali.mehr')}
        loading
        enabled={false}
      />
    </Stack>
  )
}

function Search() {
  const translate = useTranslate()
  // The translated month is just the starting text. useState ignores it after the first render, so
  // later typing, or a change of language, is not overwritten.
  const [text, setText] = useState(translate.get('month.jalali.mehr'))
  return <SearchField hint={translate.get('label.search_people')} value={text} onChanged={setText} />
}

/**
 * The value is the position in keys, not a month number: choosing Mehr stores 2. Farvardin stores
 * 0, which is falsy, so "nothing chosen" has to be null and must be tested as null.
 */
function Dropdowns() {
  const translate = useTranslate()
  const [month, setMonth] = useState<number | null>(null)
  // as const keeps the exact key names in the type instead of widening them to string.
  const keys = [
    'month.jalali.farvardin',
    'month.jalali.tir',
    'month.jalali.mehr',
    'month.jalali.dey',
  ] as const
  return (
    <AppDropdownField
      label={translate.get('label.month')}
      hint={translate.get('label.month')}
      leadingIcon={EventOutlined}
      value={month}
      items={keys.map((key, index) => ({ value: index, label: translate.get(key) }))}
      onChanged={setMonth}
    />
  )
}

/**
 * The same three places serve as countries, provinces and cities. The name is also the id, so
 * names must be unique.
 */
const places = ['تهران', 'Isfahan', 'شیراز'].map((name) => ({ id: name, name }))

/**
 * Each level gets its options only once the level above has a value. At first the province and
 * city lists are empty; picking "Isfahan" as country fills the provinces, and the cities stay
 * empty until a province is picked.
 */
function Geography() {
  const [countryId, setCountry] = useState<string | null>(null)
  const [provinceId, setProvince] = useState<string | null>(null)
  const [cityId, setCity] = useState<string | null>(null)
  return (
    <GeographyCascadeFields
      countryId={countryId}
      provinceId={provinceId}
      cityId={cityId}
      countries={places}
      provinces={countryId ? places : []}
      cities={provinceId ? places : []}
      loadingCountries={false}
      loadingProvinces={false}
      loadingCities={false}
      onCountryChanged={(id) => {
        // A new country clears both levels below it. Because the levels share the same ids here, a
        // province left over from the previous country would still be found in the list and look
        // like a valid choice.
        setCountry(id)
        setProvince(null)
        setCity(null)
      }}
      onProvinceChanged={(id) => {
        // The country stays as it is, since only the city depends on the province.
        setProvince(id)
        setCity(null)
      }}
      onCityChanged={setCity}
      spacing={12}
    />
  )
}

/**
 * Both switches read the same isMonthly, so the disabled one mirrors each change made in the first
 * and shows both values in its disabled look.
 */
function Choices() {
  const translate = useTranslate()
  const [isMonthly, setMonthly] = useState(false)
  const [gender, setGender] = useState<string | null>(null)
  // null is a real option here, meaning all, so the initial state already selects the first tile.
  const genders = [
    { value: null, label: translate.get('label.all') },
    { value: 'male', label: translate.get('label.gender_male'), icon: MaleRounded },
    { value: 'female', label: translate.get('label.gender_female'), icon: FemaleRounded },
  ]
  // Turns the switch's boolean into its label: false reads yearly, true reads monthly.
  const labelOf = (value: boolean) => translate.get(value ? 'label.monthly' : 'label.yearly')
  // columnsFor picks one column below a width of 260 and otherwise three, one for each option: 259
  // gives a single column, 260 gives three.
  return (
    <Stack spacing={2}>
      <AppSegmentedSwitch
        values={[false, true]}
        selected={isMonthly}
        labelOf={labelOf}
        onChanged={setMonthly}
      />
      <AppSegmentedSwitch
        values={[false, true]}
        selected={isMonthly}
        labelOf={labelOf}
        onChanged={setMonthly}
        enabled={false}
      />
      <AppFieldLabel text={translate.get('label.gender')} />
      <AppSingleChoiceGroup
        options={genders}
        selected={gender}
        onSelected={setGender}
        columnsFor={(width) => (width < 260 ? 1 : 3)}
      />
      <AppChoiceTile label={translate.get('label.monthly')} selected showCheck onTap={() => {}} />
      <AppChoiceTile
        label={translate.get('label.monthly')}
        selected={false}
        enabled={false}
        onTap={() => {}}
      />
    </Stack>
  )
}

/**
 * Plays through sending a code. CodeField calls send when the code is complete; isBusy then
 * disables the field for 1.5 seconds, after which it is enabled again and emptied for another try.
 */
function Code() {
  const [code, setCode] = useState('')
  const [isBusy, setBusy] = useState(false)
  const send = () => {
    setBusy(true)
    setTimeout(() => {
      setBusy(false)
      // Without this the finished code would stay in the field, and a new one could not be typed
      // until it was deleted.
      setCode('')
    }, 1500)
  }
  return <CodeField value={code} onChanged={setCode} onCompleted={send} enabled={!isBusy} />
}

function Headers() {
  const translate = useTranslate()
  return (
    <Stack spacing={2}>
      <AppSectionHeader
        compact
        icon={FitnessCenterRounded}
        title={translate.get('label.physical_information')}
        subtitle={translate.get('label.physical_information_hint')}
      />
    </Stack>
  )
}

/**
 * Opens the dialog with its default options and then with continueEditing. The answer is ignored,
 * since there is nothing here to save or discard.
 */
function Unsaved() {
  const translate = useTranslate()
  const navigator = useNavigator()
  return (
    <Stack direction="row" spacing={1}>
      <Button variant="filled" onClick={() => UnsavedChangesDialog.show(navigator)}>
        {translate.get('label.save')}
      </Button>
      <Button
        variant="filled"
        onClick={() => UnsavedChangesDialog.show(navigator, { continueEditing: true })}
      >
        {translate.get('label.continue_editing')}
      </Button>
    </Stack>
  )
}

/**
 * Three bars for comparison: one busy, one that may stack its two actions when space is narrow,
 * and one with the secondary action switched off.
 */
function Bars() {
  return (
    <>
      <FormActionBar primaryIcon={CheckRounded} busy onPrimary={() => {}} />
      <FormActionBar primaryIcon={CheckRounded} stackWhenNarrow onPrimary={() => {}} onSecondary={() => {}} />
      <FormActionBar primaryIcon={CheckRounded} showSecondary={false} onPrimary={() => {}} />
    </>
  )
}

export const section: GallerySection = {
  title: 'Form fields',
  examples: {
    'one-time code': Code,
    'picker fields': PickerFields,
    search: Search,
    dropdown: Dropdowns,
    'dependent dropdowns': Geography,
    choices: Choices,
    'compact header': Headers,
    'action bars': Bars,
    'unsaved changes': Unsaved,
  },
}
