import { Stack } from '@mui/material'
import { useState } from 'react'
import { CountryCodeSelector } from '@/presentation/features/account/widgets/country_code_selector'
import { PhoneInputField } from '@/presentation/features/account/widgets/phone_input_field'
import { PasswordField } from '@/presentation/shared/forms/password_field'
import type { GallerySection } from '../section'

const countries = new Map([
  ['+98', '🇮🇷 ایران'],
  ['+90', '🇹🇷 ترکیه'],
])

function Phone() {
  const [dialCode, setDialCode] = useState('+98')
  const [number, setNumber] = useState('')
  return (
    <Stack spacing={2}>
      <CountryCodeSelector selected={dialCode} countries={countries} enabled onChanged={setDialCode} />
      <CountryCodeSelector
        selected={dialCode}
        countries={countries}
        enabled={false}
        onChanged={setDialCode}
      />
      <PhoneInputField dialCode={dialCode} value={number} onChanged={setNumber} />
      <PhoneInputField dialCode={dialCode} value={number} onChanged={setNumber} enabled={false} />
    </Stack>
  )
}

function Password() {
  const [password, setPassword] = useState('')
  return <PasswordField value={password} onChanged={setPassword} />
}

export const section: GallerySection = {
  title: 'Account fields',
  examples: { 'mobile number': Phone, password: Password },
}
