import CheckRounded from '@mui/icons-material/CheckRounded'
import DirectionsRunRounded from '@mui/icons-material/DirectionsRunRounded'
import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined'
import SchoolRounded from '@mui/icons-material/SchoolRounded'
import WorkspacesRounded from '@mui/icons-material/WorkspacesRounded'
import { Box, IconButton, Stack, Tooltip, Typography } from '@mui/material'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { type WorkspaceCategory, withDescendants } from '@/domain/workspace/workspace_category'
import { useHasStayed } from '@/platform/navigation/in_sight'
import { useClose, useNavigator, useRoute } from '@/platform/navigation/navigator_view'
import { useMode } from '@/platform/navigation/use_mode'
import { useCubitState, useEffects, useOwned } from '@/platform/state_holders/hooks'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { guidePage, guideStep } from '@/presentation/shared/guide/guide_marks'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { useWorkspaces } from '@/presentation/shared/workspace/use_workspaces'
import type { CategoryPath } from './category_levels'
import { CategoryStep } from './category_step'
import { ConfirmStep } from './confirm_step'
import { PriceStep } from './price_step'
import type { WorkspaceOrderCubit } from './workspace_order_cubit'

const steps = [
  'label.workspace_step_categories',
  'label.workspace_step_pricing',
  'label.workspace_step_confirm',
] as const
type Step = 0 | 1 | 2
const guideSteps = ['workspace.categories', 'workspace.conditions'] as const

const appearing = { animation: 'appear 220ms linear', '@keyframes appear': { from: { opacity: 0 } } } as const

interface WorkspaceOnboardingPageProps {
  accountId: string
  role: WorkspaceRoleType
  createCubit: () => WorkspaceOrderCubit
  /** Builds the page with the account's orders. `requestId`: the order to highlight; null for none. */
  buildOrders: (requestId: string | null) => ReactNode
}

/**
 * Lets the user order memberships in three steps: sports, period and price, confirmation. Closes with true if something
 * was ordered, now or earlier.
 */
export function WorkspaceOnboardingPage({
  accountId,
  role,
  createCubit,
  buildOrders,
}: WorkspaceOnboardingPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const route = useRoute()
  const close = useClose<boolean>()
  const hasStayed = useHasStayed()
  const cubit = useOwned(createCubit)
  const state = useCubitState(cubit)
  const { workspaces, openOrders } = useWorkspaces(accountId)
  const [step, setStep] = useState<Step>(0)
  const [path, setPath] = useState<CategoryPath>([])
  useEffect(() => void cubit.loadCategories(), [cubit])
  const top = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each step begins at its top
  useEffect(() => void top.current?.scrollIntoView(), [step])
  // While the order is being placed, the user cannot go back and change it.
  const goBack = () => state.progress !== 'ordering' && setStep(step === 2 ? 1 : 0)
  useMode(step > 0, goBack)

  /** Replaces this page by the one with the orders. */
  const leaveForOrders = (requestId: string | null) => {
    if (!navigator.isOpen(route)) return
    void navigator.push(() => buildOrders(requestId))
    close(true)
  }
  useEffects(cubit, (effect) => {
    if ('ordered' in effect) {
      const { requestId, requiresPayment } = effect.ordered
      if (requiresPayment && hasStayed()) return leaveForOrders(requestId)
      SnackBarHelper.show(translate.get('label.workspace_request_created'), { type: 'success' })
      return close(true)
    }
    const message = translate.explain(effect.refused)
    if (effect.refused.messageKey !== 'workspace.open_order_exists') {
      return SnackBarHelper.show(message, { type: 'error' })
    }
    SnackBarHelper.show(`${message} • ${translate.get('label.workspace_orders')}`, {
      type: 'warning',
      onTap: () => leaveForOrders(null),
    })
  })

  const categories = state.categories ?? []
  const selected = withDescendants(categories).filter(({ id }) => state.selectedCategoryIds.includes(id))
  const toggle = (category: WorkspaceCategory) => {
    const root = categories.find((top) => withDescendants([top]).some(({ id }) => id === category.id))
    cubit.toggle(root?.id ?? category.id, category.id)
  }
  const { price, progress } = state
  const canGoOn = [
    selected.length > 0,
    price !== null && progress !== 'pricing',
    price !== null && progress === 'choosing',
  ]
  const goOn = () => {
    if (step === 2) return void cubit.order()
    if (step === 0) void cubit.askPrice()
    setStep(step === 0 ? 1 : 2)
  }
  return (
    <AppScaffold
      {...guidePage('workspace', {
        isReady: categories.length > 0 && progress === 'choosing',
        // The controls of completed steps are no longer on the page.
        without: guideSteps.slice(0, step),
      })}
      title={translate.get(role === 'mentor' ? 'label.mentor_workspace_entry' : 'label.join_workspace')}
      actions={
        (workspaces.length > 0 || openOrders > 0) && (
          <Tooltip title={translate.get('label.workspace_orders')}>
            <span>
              <IconButton
                aria-label={translate.get('label.workspace_orders')}
                // The answer to a new order can open the same page by itself.
                disabled={progress === 'ordering'}
                onClick={() => navigator.push(() => buildOrders(null))}
              >
                <ReceiptLongOutlined />
              </IconButton>
            </span>
          </Tooltip>
        )
      }
      bottom={
        <FormActionBar
          onPrimary={canGoOn[step] ? goOn : undefined}
          onSecondary={() => navigator.back()}
          primaryLabel={translate.get(step === 2 ? 'label.create_workspace_request' : 'label.continue')}
          step={step}
          primaryIcon={step === 2 ? CheckRounded : undefined}
          busy={progress === 'ordering'}
          primaryWrapper={(button) => <div {...(step === 2 && guideStep('workspace.submit'))}>{button}</div>}
        />
      }
    >
      <Stack ref={top} spacing="16px" sx={{ maxWidth: 632, marginInline: 'auto', padding: '16px' }}>
        <StepHeader step={step} role={role} />
        <Stack key={step} spacing="16px" sx={appearing}>
          {step === 0 && (
            <>
              <Intro role={role} />
              <CategoryStep
                categories={state.categories}
                failure={state.categoriesFailure}
                onRetry={cubit.loadCategories}
                selected={selected}
                onToggle={toggle}
                path={path}
                onPathChanged={setPath}
              />
            </>
          )}
          {step === 1 && (
            <PriceStep
              state={state}
              onPeriodChosen={cubit.choosePeriod}
              onDiscountCodeWritten={cubit.writeDiscountCode}
              onRetry={cubit.askPrice}
            />
          )}
          {step === 2 && (
            <ConfirmStep state={state} role={role} selected={selected} onRetry={cubit.askPrice} />
          )}
        </Stack>
      </Stack>
    </AppScaffold>
  )
}

function StepHeader({ step, role }: { step: Step; role: WorkspaceRoleType }) {
  const translate = useTranslate()
  const RoleIcon = role === 'mentor' ? SchoolRounded : DirectionsRunRounded
  return (
    <Stack spacing="12px">
      <Box sx={({ roles }) => ({ display: 'flex', alignItems: 'center', gap: '8px', color: roles.primary })}>
        <RoleIcon />
        <Typography variant="titleSmall" component="span">
          {translate.get(role === 'mentor' ? 'label.coach' : 'drawer.athlete')}
        </Typography>
      </Box>
      <Box component="ol" sx={{ display: 'flex', gap: '8px', margin: 0, padding: 0, listStyle: 'none' }}>
        {steps.map((title, index) => {
          const isActive = index <= step
          return (
            <Box
              component="li"
              key={title}
              aria-current={index === step ? 'step' : undefined}
              sx={{ flex: '1 1 0', minWidth: 0, textAlign: 'center' }}
            >
              <Box
                sx={({ roles }) => ({
                  height: 6,
                  marginBottom: '6px',
                  borderRadius: '3px',
                  backgroundColor: isActive ? roles.primary : roles.surfaceContainerHighest,
                  transition: 'background-color 180ms',
                })}
              />
              <Typography
                variant="labelSmall"
                component="span"
                noWrap
                sx={({ roles }) => ({
                  display: 'block',
                  fontWeight: isActive ? 700 : 400,
                  color: isActive ? roles.primary : roles.onSurfaceVariant,
                })}
              >
                {translate.get(title)}
              </Typography>
            </Box>
          )
        })}
      </Box>
    </Stack>
  )
}

function Intro({ role }: { role: WorkspaceRoleType }) {
  const translate = useTranslate()
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '12px' }}>
      <IconBadge icon={WorkspacesRounded} size={48} />
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography variant="titleMedium" component="h2">
          {translate.get('label.workspace_join_suggestion_title')}
        </Typography>
        <Typography variant="bodySmall" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
          {translate.get(
            role === 'mentor'
              ? 'label.mentor_workspace_flow_hint'
              : 'label.workspace_join_suggestion_description',
          )}
        </Typography>
      </Box>
    </Box>
  )
}
