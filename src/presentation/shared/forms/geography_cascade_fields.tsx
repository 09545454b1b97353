/*
 * Renders three dropdowns in a column, where each one stays disabled until the choice before it is
 * made. The component keeps no state of its own: the chosen ids, the option lists and the loading
 * flags come in as props, and a choice leaves through a callback. The parent answers with new
 * props, which decide the hint of the next field and whether it can be used.
 */
import LocationCityRounded from '@mui/icons-material/LocationCityRounded'
import MapOutlined from '@mui/icons-material/MapOutlined'
import PublicRounded from '@mui/icons-material/PublicRounded'
import { Box } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { AppDropdownField } from './app_dropdown_field'

export interface GeographyOption {
  id: string
  name: string
}

interface GeographyCascadeFieldsProps {
  /**
   * Null means that nothing is chosen. It keeps the province field disabled, even if `provinces`
   * still holds options.
   */
  countryId: string | null
  provinceId: string | null
  cityId: string | null
  /**
   * An empty list disables its field, whether the options are still loading or there are none.
   */
  countries: readonly GeographyOption[]
  provinces: readonly GeographyOption[]
  cities: readonly GeographyOption[]
  loadingCountries: boolean
  loadingProvinces: boolean
  loadingCities: boolean
  /**
   * False disables all three fields. True is not enough to enable one: its own conditions must
   * hold as well.
   */
  enabled?: boolean
  /** After a change, the parent clears the fields that depend on the changed one, and loads their new options. */
  onCountryChanged: (id: string) => void
  onProvinceChanged: (id: string) => void
  onCityChanged: (id: string) => void
  /** Between the fields, in pixels. */
  spacing: number
}

const itemsOf = (options: readonly GeographyOption[]) =>
  options.map(({ id, name }) => ({ value: id, label: name }))

/** Fields for country, province and city. Each offers only places within the choice before it. */
export function GeographyCascadeFields({
  countryId,
  provinceId,
  cityId,
  countries,
  provinces,
  cities,
  loadingCountries,
  loadingProvinces,
  loadingCities,
  enabled = true,
  onCountryChanged,
  onProvinceChanged,
  onCityChanged,
  spacing,
}: GeographyCascadeFieldsProps) {
  const translate = useTranslate()
  // For example, with a country chosen and its provinces loaded but no province chosen, the second
  // field is enabled, and the third is disabled and hints to select a province first.
  return (
    <Box sx={{ display: 'grid', gap: `${spacing}px` }}>
      <AppDropdownField
        label={translate.get('label.country')}
        hint={translate.get('label.select_country')}
        leadingIcon={PublicRounded}
        value={countryId}
        items={itemsOf(countries)}
        enabled={enabled && countries.length > 0}
        loading={loadingCountries}
        onChanged={onCountryChanged}
      />
      <AppDropdownField
        label={translate.get('label.province')}
        hint={translate.get(countryId === null ? 'label.select_country_first' : 'label.select_province')}
        leadingIcon={MapOutlined}
        value={provinceId}
        items={itemsOf(provinces)}
        enabled={enabled && countryId !== null && provinces.length > 0}
        loading={loadingProvinces}
        onChanged={onProvinceChanged}
      />
      <AppDropdownField
        label={translate.get('label.city')}
        hint={translate.get(provinceId === null ? 'label.select_province_first' : 'label.select_city')}
        leadingIcon={LocationCityRounded}
        value={cityId}
        items={itemsOf(cities)}
        enabled={enabled && provinceId !== null && cities.length > 0}
        loading={loadingCities}
        onChanged={onCityChanged}
      />
    </Box>
  )
}
