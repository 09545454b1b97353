import type { Ref } from 'react'
import { PhoneNumber } from '@/domain/account/phone_number'
import { CountryCodeSelector } from './country_code_selector'
import { PhoneInputField } from './phone_input_field'

interface PhoneNumberFieldsProps {
  /** The input element for the national number, for example to focus it. */
  ref?: Ref<HTMLInputElement>
  value: PhoneNumber
  /** The labels of the dial codes, in the order of the menu. */
  countries: ReadonlyMap<string, string>
  canChooseCountry?: boolean
  enabled: boolean
  onChanged: (value: PhoneNumber) => void
  onSubmitted?: () => void
}

/** The choice of a country, and below it the field for the mobile number. */
export function PhoneNumberFields({
  ref,
  value: { countryCode, number },
  countries,
  canChooseCountry = true,
  enabled,
  onChanged,
  onSubmitted,
}: PhoneNumberFieldsProps) {
  return (
    <>
      <CountryCodeSelector
        selected={countryCode}
        countries={countries}
        enabled={enabled && canChooseCountry}
        onChanged={(chosen) => onChanged(new PhoneNumber(chosen, ''))}
      />
      <PhoneInputField
        ref={ref}
        dialCode={countryCode}
        value={number}
        onChanged={(written) => onChanged(new PhoneNumber(countryCode, written))}
        onSubmitted={onSubmitted}
        enabled={enabled}
      />
    </>
  )
}
