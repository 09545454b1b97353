import { useTranslate } from '@/core/texts/translate'
import type { RequestAcceptanceStatus } from '@/domain/sports_profile/relationship_request'
import { useHasStayed } from '@/platform/navigation/in_sight'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { SportsProfileRouteBuilder } from '../routing/sports_profile_route_builder'
import type { RelationshipReport } from './relationship_report'
import { RequestAcceptanceBlockedDialog } from './request_acceptance_blocked_dialog'

/** Returns a function that shows a report: as a snack bar, or as a dialog if an acceptance is blocked. */
export function useRelationshipReports(accountId: string): (report: RelationshipReport) => void {
  const translate = useTranslate()
  const navigator = useNavigator()
  const hasStayed = useHasStayed()
  const routes = useService(SportsProfileRouteBuilder)

  const explain = async ({
    studentId,
    currentMentorId,
    categoryId,
    hasActivePair,
  }: RequestAcceptanceStatus) => {
    const viewerIsStudent = studentId.toLowerCase() === accountId.toLowerCase()
    const obstacle = viewerIsStudent
      ? 'sports.relationship.end_current_first'
      : 'sports.relationship.athlete_has_coach'
    const reason = hasActivePair ? 'sports.relationship.active_pair_exists' : obstacle
    // No dialog opens over the page to which the user has gone on.
    if (!hasStayed()) return SnackBarHelper.show(translate.get(reason), { type: 'error' })
    const canViewCoach = viewerIsStudent && !hasActivePair && currentMentorId !== null
    const isWanted = await RequestAcceptanceBlockedDialog.show(navigator, { reason, canViewCoach })
    if (!isWanted || currentMentorId === null) return
    await navigator.push(() =>
      routes.buildProfile({ accountId, userId: currentMentorId, categoryId, role: 'mentor' }),
    )
  }
  return (report) => {
    if (report.type !== 'blocked') SnackBarHelper.show(translate.explain(report), { type: report.type })
    else void explain(report.status)
  }
}
