/*
 * Builds the chat messages about requests, assignments and payments in the fitness area and hands
 * them to tellUser. Each exported function takes the two people from a record, makes one the
 * receiver and the other the counterpart, and writes the text in Persian and English. The place
 * object tells the client which role and sport the receiver has to be in when opening the message,
 * so its role is that of the receiver and not of the sender. Nothing is stored here; tellOfPayment
 * alone has to look up its record, because it gets just an order id.
 */
import type { Frame } from '../../frame/service.ts'
import { sports } from '../../people/sports.ts'
import { tellUser } from '../chat/system_messages.ts'
import { type Assignment, assignmentsIn } from './assignment.ts'
import type { RelationshipRequest } from './relationship.ts'

/**
 * An unknown sport gives a fallback object instead of undefined, so reading sport.fa or sport.en
 * cannot throw and the message still goes out.
 */
const nameOf = (sportId: string) => sports.find(({ id }) => id === sportId)?.name ?? { fa: '', en: '' }

/** Tells the receiver of a request that somebody would like to work together. */
export function tellOfRequest(frame: Frame, request: RelationshipRequest) {
  const { id, requesterId, receiverId, mentorId, categoryId, requestedAt } = request
  const sport = nameOf(categoryId)
  // The question is whether the receiver is the coach, since either side can send a request. If
  // student S asks coach M, then receiverId equals mentorId, M reads the coach wording and the
  // role is 'mentor'. If M asks S, S reads the other wording and the role is 'member'.
  const isCoach = receiverId === mentorId
  tellUser(frame, receiverId, {
    eventType: 'CollaborationRequested',
    sentAt: requestedAt,
    senderId: requesterId,
    translations: {
      fa: {
        title: 'درخواست همکاری',
        body: isCoach ? `می‌خواهد در ${sport.fa} شاگرد شما باشد.` : `می‌خواهد در ${sport.fa} مربی شما باشد.`,
      },
      en: {
        title: 'Collaboration request',
        body: isCoach
          ? `Would like you as a coach in ${sport.en}.`
          : `Would like to coach you in ${sport.en}.`,
      },
    },
    category: 'BusinessEvent',
    wording: 'collaboration_requested.',
    navigationType: 'CollaborationRequests',
    targetId: id,
    place: {
      categoryId,
      workspaceRole: isCoach ? 'mentor' : 'member',
      counterpartUserId: requesterId,
      requestDirection: 'incoming',
    },
  })
}

/** Tells the sender of a request whether it was accepted. */
export function tellOfAnswer(frame: Frame, request: RelationshipRequest) {
  const { id, requesterId, receiverId, mentorId, categoryId, status } = request
  const sport = nameOf(categoryId)
  // Any status other than 'Accepted' produces the rejected texts, so this must be called after the
  // request has been answered.
  const isAccepted = status === 'Accepted'
  // The requester is the one who reads this message, so the role is tested against requesterId
  // here, not against receiverId as in tellOfRequest. If student S had asked coach M, S now gets
  // 'member' and 'outgoing'.
  const isCoach = requesterId === mentorId
  tellUser(frame, requesterId, {
    eventType: isAccepted ? 'CollaborationApproved' : 'CollaborationRejected',
    senderId: receiverId,
    translations: {
      fa: isAccepted
        ? { title: 'همکاری پذیرفته شد', body: `درخواست شما در ${sport.fa} پذیرفته شد.` }
        : { title: 'نتیجه درخواست همکاری', body: `درخواست شما در ${sport.fa} پذیرفته نشد.` },
      en: isAccepted
        ? { title: 'Collaboration approved', body: `Your request in ${sport.en} was approved.` }
        : { title: 'Collaboration result', body: `Your request in ${sport.en} was declined.` },
    },
    category: 'BusinessEvent',
    wording: isAccepted ? 'collaboration_approved.' : 'collaboration_rejected.',
    navigationType: 'CollaborationRequests',
    targetId: id,
    place: {
      categoryId,
      workspaceRole: isCoach ? 'mentor' : 'member',
      counterpartUserId: receiverId,
      requestDirection: 'outgoing',
    },
  })
}

/** Tells an athlete that the coach has assigned a program. */
export function tellOfProgram(frame: Frame, assignment: Assignment) {
  const { id, coachId, athleteId, categoryId, name, createdAt } = assignment
  // Coaches can assign programs to themselves, and then there is nobody else to tell.
  if (coachId === athleteId) return
  tellUser(frame, athleteId, {
    eventType: 'ProgramAssigned',
    sentAt: createdAt,
    senderId: coachId,
    translations: {
      fa: { title: 'برنامه تمرینی جدید', body: `«${name}» برای شما آماده است.` },
      en: { title: 'New training program', body: `Your coach has written “${name}” for you.` },
    },
    category: 'BusinessEvent',
    wording: 'program_assigned.',
    navigationType: 'TrainingProgram',
    targetId: id,
    place: { categoryId, workspaceRole: 'member', counterpartUserId: coachId },
  })
}

/** Tells a coach that an athlete has paid for a program. Does nothing for orders of other kinds. */
export function tellOfPayment(frame: Frame, orderId: string) {
  // Assignments are keyed by their own id, so the order is found by a scan. Free programs have
  // null as orderId, which equals no string and so cannot match.
  const assignment = [...assignmentsIn(frame.state).values()].find((one) => one.orderId === orderId)
  if (!assignment) return
  const { coachId, athleteId, categoryId, name } = assignment
  // The direction is the reverse of tellOfProgram: the coach receives, the athlete counts as the
  // sender, and the role is 'mentor'.
  tellUser(frame, coachId, {
    senderId: athleteId,
    translations: {
      fa: { title: 'برنامه پرداخت شد', body: `هزینه «${name}» پرداخت شد.` },
      en: { title: 'Program paid', body: `“${name}” has been paid.` },
    },
    navigationType: 'Athletes',
    place: { categoryId, workspaceRole: 'mentor', counterpartUserId: athleteId },
  })
}
