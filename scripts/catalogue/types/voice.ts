import type { RecordType } from '../record-type.ts'

/** What is said, written or photographed. These are the records that the timeline shows. */
export const voiceTypes: RecordType[] = [
  {
    id: 85,
    name: '随手记',
    formName: 'voice_record',
    title: '文字、照片、视频和语音',
    icon: 'edit_note',
    color: 'rose',
    children: [86, 87, 88, 89],
  },
  { id: 86, name: '照片', formName: 'voice_record_image', icon: 'image', color: 'sky' },
  { id: 87, name: '视频', formName: 'voice_record_video', icon: 'videocam', color: 'violet' },
  { id: 88, name: '语音', formName: 'voice_record_audio', icon: 'mic', color: 'coral' },
  { id: 89, name: '足迹', formName: 'voice_record_lbs', icon: 'place', color: 'green' },
]
