import { Box, Typography } from '@mui/material'
import { useEffect } from 'react'
import { SnackBarHelper } from '@/core/helpers/snack_bar_helper'
import { useTranslate } from '@/core/texts/translate'
import { useBlocState, useEffects, useOwned } from '@/platform/bloc/hooks'
import { AppScaffold } from '@/presentation/shared/widgets/app_scaffold'
import { AvatarView } from '../avatar/avatar_view'
import type { UserProfileCubit } from './user_profile_cubit'

interface UserProfilePageProps {
  userId: string
  createCubit: () => UserProfileCubit
}

/** Who somebody is: the account's own user, or another one. */
export function UserProfilePage({ userId, createCubit }: UserProfilePageProps) {
  const translate = useTranslate()
  const cubit = useOwned(createCubit)
  const { profile } = useBlocState(cubit)
  useEffects(cubit, (errorKey) => SnackBarHelper.show(translate.get(errorKey), { type: 'error' }))
  useEffect(() => void cubit.load(), [cubit])
  return (
    <AppScaffold title={translate.get('label.profile')}>
      <Box sx={{ display: 'grid', justifyItems: 'center', gap: '16px', padding: '24px' }}>
        <AvatarView userId={userId} size={192} />
        <Typography variant="titleLarge">{profile?.name}</Typography>
        <Typography variant="bodyMedium">{profile?.bio}</Typography>
      </Box>
    </AppScaffold>
  )
}
