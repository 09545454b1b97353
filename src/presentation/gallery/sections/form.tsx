/*
 * Builds one complete form from the shared field components to show validation across the whole of
 * it. Each value lives in its own state in Form and goes down with a setter, while the object from
 * useAppForm ties the fields together for validation. The fields are not handed that object; they
 * sit inside AppForm, which is. Submitting the form and pressing the primary button both end in
 * save, which raises a toast when validation passes and sends nothing anywhere.
 */
import CheckRounded from '@mui/icons-material/CheckRounded'
import FemaleRounded from '@mui/icons-material/FemaleRounded'
import MaleRounded from '@mui/icons-material/MaleRounded'
import PaymentsOutlined from '@mui/icons-material/PaymentsOutlined'
import PersonOutlineRounded from '@mui/icons-material/PersonOutlineRounded'
import { Stack } from '@mui/material'
import { useMemo, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { ToastHelper } from '@/presentation/shared/feedback/toast_helper'
import { AppDropdownField } from '@/presentation/shared/forms/app_dropdown_field'
import { AppForm, useAppForm } from '@/presentation/shared/forms/app_form'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppSingleChoiceGroup } from '@/presentation/shared/forms/app_single_choice_group'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { LowercaseAlphanumericFormatter } from '@/presentation/shared/forms/lowercase_alphanumeric_formatter'
import { WholeAmountFormatter } from '@/presentation/shared/forms/whole_amount_formatter'
import { AppSectionHeader } from '@/presentation/shared/layout/app_section_header'
import { DateWheelPicker } from '@/presentation/shared/pickers/date_wheel_picker'
import { YearPickerField } from '@/presentation/shared/pickers/year_picker_field'
import type { GallerySection } from '../section'

/**
 * Lives outside the component because it depends on nothing from a render; the amount formatter
 * below depends on the language and so cannot.
 */
const usernames = new LowercaseAlphanumericFormatter()

/**
 * Validators return null for a valid value and a text key, not a translated text, for an invalid
 * one. The amount has no validator, so it may stay empty without blocking save.
 */
function Form() {
  const translate = useTranslate()
  const form = useAppForm()
  // Rebuilt only when the language changes. Without useMemo, each keystroke in any field would
  // re-render Form and create a new formatter.
  const amounts = useMemo(() => new WholeAmountFormatter(translate.language, 13), [translate.language])
  // Text fields start as an empty string, and their validators work on that string. The name is
  // trimmed first, so three spaces count as missing; the user name is measured as it stands, so
  // "sa" is too short and "sar" passes.
  const [name, setName] = useState('')
  const [username, setUsername] = useState('')
  const [amount, setAmount] = useState('')
  // For the choices from here on, null means nothing picked yet. Their validators test for
  // truthiness, so null is refused, and so would be an empty string or a year of 0. A Date object
  // is always truthy, so the birth date fails only while it is null.
  const [city, setCity] = useState<string | null>(null)
  const [birthDate, setBirthDate] = useState<Date | null>(null)
  const [gender, setGender] = useState<string | null>(null)
  const [year, setYear] = useState<number | null>(null)
  // validate must be called on each attempt, since its result is what decides whether the toast
  // appears. The values are not read here.
  const save = () => {
    if (form.validate()) ToastHelper.show(translate.get('label.operation_successfully'))
  }
  // onSubmitted and onPrimary share save, so both routes apply the same checks. The user name is
  // forced to dir="ltr" because its letters are Latin even when the page runs right to left.
  // columnsFor ignores the width and keeps the two genders side by side.
  return (
    <AppForm form={form} onSubmitted={save}>
      <AppFormCard>
        <Stack spacing={2.5}>
          <AppSectionHeader
            icon={PersonOutlineRounded}
            title={translate.get('label.identity_information')}
            subtitle={translate.get('label.identity_information_hint')}
          />
          <AppTextField
            label={translate.get('label.full_name')}
            hint={translate.get('label.full_name_hint')}
            leadingIcon={PersonOutlineRounded}
            value={name}
            onChanged={setName}
            validate={(text) => (text.trim() ? null : 'errors.name_required')}
          />
          <AppTextField
            label={translate.get('label.username')}
            dir="ltr"
            value={username}
            onChanged={setUsername}
            formatter={usernames}
            maxLength={20}
            validate={(text) => (text.length < 3 ? 'error.username_too_short' : null)}
          />
          <AppTextField
            label={translate.get('financial.amount_toman')}
            leadingIcon={PaymentsOutlined}
            inputMode="numeric"
            value={amount}
            onChanged={setAmount}
            formatter={amounts}
          />
          <AppDropdownField
            label={translate.get('label.city')}
            hint={translate.get('label.select_city')}
            value={city}
            items={[{ value: 'shiraz', label: 'شیراز' }]}
            onChanged={setCity}
            validate={(chosen) => (chosen ? null : 'error.city_required')}
          />
          <DateWheelPicker
            labelKey="label.birth_date"
            value={birthDate}
            onChanged={setBirthDate}
            validate={(date) => (date ? null : 'label.birth_date_hint')}
          />
          <AppSingleChoiceGroup
            options={[
              { value: 'male', label: translate.get('label.gender_male'), icon: MaleRounded },
              { value: 'female', label: translate.get('label.gender_female'), icon: FemaleRounded },
            ]}
            selected={gender}
            onSelected={setGender}
            validate={(chosen) => (chosen ? null : 'label.gender')}
            columnsFor={() => 2}
          />
          <YearPickerField
            label={translate.get('label.year')}
            value={year}
            onChanged={setYear}
            validate={(chosen) => (chosen ? null : 'label.year')}
          />
        </Stack>
      </AppFormCard>
      <FormActionBar primaryIcon={CheckRounded} onPrimary={save} onSecondary={() => {}} />
    </AppForm>
  )
}

export const section: GallerySection = {
  title: 'Form',
  examples: { 'validated as a whole': Form },
}
