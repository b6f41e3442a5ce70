export interface Emotion {
  name: string
  color: string
  /** What the user reads when he has chosen it. */
  answer: string
  /** What others have written in the same mood. */
  echo: string
}

export const emotions: readonly Emotion[] = [
  {
    name: '平静',
    color: 'var(--mood-calm)',
    answer: '平静如水的心境，是我今天最好的礼物...',
    echo: '夜深人静时，才发现内心深处的波澜...',
  },
  {
    name: '喜悦',
    color: 'var(--mood-joyful)',
    answer: '今天的阳光特别温暖，照在身上满是喜悦...',
    echo: '今天收到了意外礼物，是久违的惊喜和温暖...',
  },
  {
    name: '忧伤',
    color: 'var(--mood-sad)',
    answer: '细雨打在窗上，像是某种情绪在流淌...',
    echo: '想起那些再也回不去的日子，心里有些酸楚...',
  },
  {
    name: '期待',
    color: 'var(--mood-hopeful)',
    answer: '心里有一个小小的期待，就像春天的嫩芽...',
    echo: '也许明天会更好，这是支撑我的小小信念...',
  },
  {
    name: '困惑',
    color: 'var(--mood-puzzled)',
    answer: '生活有时如迷宫，我却依然在寻找出口...',
    echo: '人生的路口总是让我驻足思考，该往哪里走...',
  },
]
