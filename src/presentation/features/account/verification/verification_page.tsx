import PhoneIphoneRounded from '@mui/icons-material/PhoneIphoneRounded'
import SmsOutlined from '@mui/icons-material/SmsOutlined'
import { useEffect, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { PhoneNumber } from '@/domain/account/phone_number'
import { afterNextFrame } from '@/platform/navigation/after_next_frame'
import { useNavigator, useRoute } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState, useEmissions, useOwned } from '@/platform/state_holders/hooks'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { useFocusWhen } from '@/presentation/shared/forms/use_focus_when'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { StepContent } from '@/presentation/shared/layout/step_content'
import { AccountRouteBuilder } from '../routing/account_route_builder'
import { dialCodeLabels } from '../widgets/dial_code_labels'
import { PhoneNumberFields } from '../widgets/phone_number_fields'
import { PolicyNotice } from './policy_notice'
import { useSignInNotices } from './use_sign_in_notices'
import { VerificationCodePage } from './verification_code_page'
import type { VerificationCubit } from './verification_cubit'
import { isVerificationBusy } from './verification_state'

interface VerificationPageProps {
  createCubit: () => VerificationCubit
  /** Whether the browser has deleted the accounts that were signed in here. */
  wasEmptied: () => boolean
  websiteOrigin: URL
  openLink: (address: string) => Promise<boolean>
}

/** Asks for the mobile number: the first step of signing up and of signing in. */
export function VerificationPage({
  createCubit,
  wasEmptied,
  websiteOrigin,
  openLink,
}: VerificationPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const route = useRoute()
  const routes = useService(AccountRouteBuilder)
  const cubit = useOwned(createCubit)
  const state = useCubitState(cubit)
  const [isAfterLoss, setAfterLoss] = useState(false)
  const [phone, setPhone] = useState(new PhoneNumber('+98', ''))

  useEffect(() => {
    void cubit.resume().then((recovering) => {
      if (!recovering) return
      setPhone(recovering)
      navigator.push(() => routes.buildPasswordRecovery(recovering))
    })
  }, [cubit, navigator, routes])
  // Set only after the first rendering, which has to match the page that the build has prerendered.
  useEffect(() => setAfterLoss(wasEmptied()), [wasEmptied])
  // Sends the first request only after the page has been painted.
  useEffect(() => afterNextFrame(() => cubit.loadCountries()), [cubit])

  useEmissions(cubit, ({ status, phoneNumber }, previous) => {
    // The pages that open above this one use the same cubit. While they are open, they handle its changes themselves.
    if (status === previous.status || navigator.isCovered(route)) return
    if (status === 'codeRequested' && phoneNumber) {
      navigator.push(() => <VerificationCodePage cubit={cubit} phoneNumber={phoneNumber} />)
    }
  })
  useSignInNotices(cubit, () => field.current?.focus())

  const isBusy = isVerificationBusy(state)
  const field = useFocusWhen(!isBusy)
  const countries = dialCodeLabels(translate, state.countries)
  const submit = () => cubit.requestCode(phone)
  return (
    <AppScaffold
      title={translate.get('label.sign_up')}
      bottom={
        <FormActionBar
          margin={24}
          showSecondary={false}
          primaryLabel={translate.get('label.continue')}
          primaryIcon={SmsOutlined}
          busy={isBusy}
          onPrimary={phone.number ? submit : undefined}
          primaryWrapper={(button) => (
            <>
              {button}
              <PolicyNotice websiteOrigin={websiteOrigin} openLink={openLink} />
            </>
          )}
        />
      }
    >
      <StepContent
        icon={PhoneIphoneRounded}
        title={translate.get('label.enter_phone_number')}
        description={translate.get(
          isAfterLoss ? 'label.storage_was_emptied' : 'label.verification_code_will_be_sent',
        )}
      >
        <PhoneNumberFields
          ref={field}
          value={phone}
          countries={countries}
          canChooseCountry={countries.size > 1}
          enabled={!isBusy}
          onChanged={setPhone}
          onSubmitted={phone.number ? submit : undefined}
        />
      </StepContent>
    </AppScaffold>
  )
}
