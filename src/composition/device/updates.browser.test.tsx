import { type ReactNode, useState } from 'react'
import { of } from 'rxjs'
import { expect, it, vi } from 'vitest'
import { page } from 'vitest/browser'
import { DemoRuns } from '@/application/workout/runs/demo_runs'
import { composeApplication } from '@/composition/service_locator'
import { memoryDevice } from '@/composition/test/memory_device'
import { newSession } from '@/domain/workout/programs/new_parts'
import { PlatformRemoteDataSource } from '@/infrastructure/errors/platform_remote_data_source'
import { AppNavigator, type RouteKind } from '@/platform/navigation/navigator'
import { ApplicationUpdate } from '@/platform/offline/application_update'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { AppUpdateCubit } from '@/presentation/features/device/app_update_cubit'
import { WorkoutRunCubit } from '@/presentation/features/workout/runs/workout_run_cubit'
import { WorkoutRunPage } from '@/presentation/features/workout/runs/workout_run_page'
import { AppForm } from '@/presentation/shared/forms/app_form'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { showView } from '@/presentation/shared/testing/show_view'

function Workout() {
  const runs = new DemoRuns(newSession({ name: 'Legs', dayOfWeek: null }))
  return (
    <WorkoutRunPage
      accountId="me"
      createCubit={() => new WorkoutRunCubit({ runId: 'run', runs, time: Date })}
    />
  )
}

function Form() {
  const [name, setName] = useState('')
  return (
    <AppForm>
      <AppTextField label="Name" value={name} onChanged={setName} />
    </AppForm>
  )
}

const button = (name: string) => page.getByRole('button', { name })

/** Starts the application, for which there is a newer version, with its files or without them. */
async function start({ minSupportedVersionCode = 1, isStored = false } = {}) {
  const { ground } = memoryDevice()
  const services = await composeApplication({
    register(services) {
      ground.register(services)
      Object.assign(services.get(ApplicationUpdate), { isReady$: of(isStored) })
    },
  })
  vi.spyOn(services.get(PlatformRemoteDataSource), 'getLatestRelease').mockResolvedValue({
    versionName: '9.0.0',
    versionCode: 9_000,
    minSupportedVersionCode,
    downloadUrl: '',
    releaseNotes: {},
  })
  const navigator = services.get(AppNavigator)
  showView(null, 'en', navigator)
  return { services, navigator, check: () => services.get(AppUpdateCubit).check({ isStart: true }) }
}

interface Engagement {
  what: string
  view: ReactNode
  kind: RouteKind
  begin: () => Promise<unknown>
  leave: (navigator: AppNavigator) => Promise<unknown>
}

it.each<Engagement>([
  {
    what: 'a workout',
    view: <Workout />,
    kind: 'page',
    begin: () => expect.element(button('Start workout')).toBeVisible(),
    leave: () => button('Back').click(),
  },
  {
    what: 'a form with unsaved input',
    view: <Form />,
    kind: 'dialog',
    begin: () => page.getByRole('textbox').fill('Sara'),
    leave: (navigator) => {
      navigator.back()
      return button('Discard').click()
    },
  },
])('offers a new version only after the user has left $what', async ({ view, kind, begin, leave }) => {
  const { services, navigator, check } = await start()
  const route = navigator.open(() => <ServicesContext value={services}>{view}</ServicesContext>, { kind })
  await begin()
  await expect.poll(() => route.isHeld).toBe(true)

  await check()
  await new Promise((resolve) => setTimeout(resolve))
  expect(navigator.openRoutes).toHaveLength(1)
  await leave(navigator)
  await expect.element(page.getByRole('dialog', { name: 'Update Available' })).toBeVisible()
})

it('a version that is too old stays locked when a change of the account closes all pages', async () => {
  const { navigator, check } = await start({ minSupportedVersionCode: 9_000, isStored: true })
  await check()
  await expect.poll(() => navigator.openRoutes.length).toBe(1)
  navigator.popToFirst()
  await expect.poll(() => navigator.openRoutes.length).toBe(1)
  await expect.element(page.getByRole('heading', { name: 'Update Required' })).toBeVisible()
})
