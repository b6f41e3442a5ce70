/**
 * Names no session: the class has no fields to hold one.
 */
export class UserChatSessionEvent {}
