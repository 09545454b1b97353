/*
 * Connects a `PlaceChoiceCubit` to the three dependent lists of a form. The cubit's state flows
 * down into the fields, and each choice goes back to the cubit, which loads the next list and
 * emits a new state. On the way down, `shownPlace` fills the gaps with the names of the saved
 * place, so the user sees it before, or even without, the lists that contain it.
 */
import LocationOffOutlined from '@mui/icons-material/LocationOffOutlined'
import ReplayRounded from '@mui/icons-material/ReplayRounded'
import { Button, Stack } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { useCubitState } from '@/platform/state_holders/hooks'
import { AppFormField } from '@/presentation/shared/forms/app_form_field'
import { GeographyCascadeFields } from '@/presentation/shared/forms/geography_cascade_fields'
import type { PlaceChoiceCubit, PlaceChoiceState } from './place_choice_cubit'

interface PlaceFieldsProps {
  /**
   * Belongs to the caller, which also has to start `loadCountries` and `restore`: nothing here
   * loads a list until the user acts.
   */
  place: PlaceChoiceCubit
  enabled?: boolean
  /** Also accepts a country or province without a city. */
  allowsPart?: boolean
}

/** The fields in which the user chooses a country, a province and a city. */
export function PlaceFields({ place, enabled = true, allowsPart = false }: PlaceFieldsProps) {
  const translate = useTranslate()
  const state = useCubitState(place)
  // These ids are the cubit's own. A level that is shown only by its saved name is still null in
  // the form value.
  const { loading, hasFailed, countryId, provinceId, cityId } = state
  // The check asks the cubit instead of the value, because only the cubit knows whether the user
  // has touched the choice. An untouched saved place passes even if just its country was found.
  // Clearing is offered for a saved place too, while `countryId` is still null.
  return (
    <>
      <AppFormField
        value={{ countryId, provinceId, cityId }}
        validate={
          allowsPart ? undefined : () => (place.isIncomplete ? 'profile_privacy.location_incomplete' : null)
        }
      >
        <GeographyCascadeFields
          {...shownPlace(state)}
          loadingCountries={loading === 'countries'}
          loadingProvinces={loading === 'provinces'}
          loadingCities={loading === 'cities'}
          enabled={enabled}
          onCountryChanged={place.chooseCountry}
          onProvinceChanged={place.chooseProvince}
          onCityChanged={place.chooseCity}
          spacing={12}
        />
      </AppFormField>
      <Stack direction="row" sx={{ justifyContent: 'end', flexWrap: 'wrap' }}>
        {hasFailed && (
          <Button disabled={!enabled} startIcon={<ReplayRounded />} onClick={place.retry}>
            {translate.get('label.retry_location_options')}
          </Button>
        )}
        {(countryId !== null || state.saved !== null) && (
          <Button disabled={!enabled} startIcon={<LocationOffOutlined />} onClick={place.clear}>
            {translate.get('profile_privacy.clear_location')}
          </Button>
        )}
      </Stack>
    </>
  )
}

/** Returns the lists and the choice. Parts of the saved place that the lists do not contain (yet) are added by name. */
function shownPlace({ saved, countries, provinces, cities, ...state }: PlaceChoiceState) {
  // Each level is completed separately: the country may already come from its list while province
  // and city are still shown by name.
  const country = shown(countries, state.countryId, saved?.countryName)
  const province = shown(provinces, state.provinceId, saved?.provinceName)
  const city = shown(cities, state.cityId, saved?.cityName)
  return {
    countries: country.options,
    countryId: country.id,
    provinces: province.options,
    provinceId: province.id,
    cities: city.options,
    cityId: city.id,
  }
}

function shown(
  options: readonly { id: string; name: string }[],
  id: string | null,
  savedName: string | null | undefined,
) {
  // A real id wins over the saved name. An empty name counts as none.
  if (id !== null || !savedName) return { options, id }
  // The name doubles as the id, so that the added option can be the selected one. With no
  // countries loaded and "Norway" saved, the only option is Norway, and it is selected.
  return { options: [...options, { id: savedName, name: savedName }], id: savedName }
}
